#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/basics.h"
#include "engine/draw/atlas.h"

// A picture by name. Its size is known at once; its pixels are read when it is first drawn.
class Picture {
 public:
  virtual ~Picture() = default;
  Size size() const { return size_; }                      // natural, with the rim that a sheet trimmed off
  Rect inked() const { return inked_; }                    // where its pixels lie in that size, from the lower left
  virtual const Spot& spot() const = 0;                    // reads and places it when needed
  bool missing() const { return missing_; }                // a tinted box with its name stands in
  const std::string& name() const { return name_; }

 protected:
  std::string name_;
  Size size_;
  Rect inked_;
  bool missing_ = false;
};
using PicturePtr = std::shared_ptr<const Picture>;

// One resolver for all: a frame of a loaded sheet, else a file, with and without a leading "res/".
namespace pictures {
PicturePtr find(std::string_view name);                    // never nothing: a missing one is reported once and drawn as its name
bool exists(std::string_view name);
void addSheet(std::string_view path);                      // a JSON file with frames, see tools/painter
int alphaAt(std::string_view name, int x, int y);          // 0 to 255, rows from the top
PicturePtr made(std::string_view name, int width, int height, const uint32_t* pixels);   // QR codes, pictures of trees
void drop(std::string_view name);
void dropUnused();
std::string report();
}  // namespace pictures
