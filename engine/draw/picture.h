#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/basics.h"
#include "engine/draw/atlas.h"

// A picture by name. Its size is known at once; its pixels are read when it is first drawn.
class Picture {
 public:
  virtual ~Picture() = default;
  Size size() const { return size_; }                      // natural, in points, with the rim that a sheet trimmed off
  Rect inked() const { return inked_; }                    // where its pixels lie in that size, from the lower left
  Rect centre() const { return centre_; }                  // of a nine-patch, in pixels from the upper left; without width: none
  Rect solid() const { return solid_; }                    // the same where nothing shines through; known after spot()
  virtual const AtlasSpot& spot() const = 0;               // reads and places it when needed
  int fine() const { return fine_; }                       // pixels of a point; known after spot()
  bool missing() const { return missing_; }                // a tinted box with its name stands in; a broken one shows it after spot()
  bool sharp() const { return sharp_; }                    // drawn without smoothing
  const std::string& name() const { return name_; }

 protected:
  std::string name_;
  Size size_;
  Rect inked_, centre_;
  mutable Rect solid_;
  mutable int fine_ = 1;
  mutable bool missing_ = false;
  bool sharp_ = false;
};
using PicturePtr = std::shared_ptr<const Picture>;

struct Pixels;

// One resolver for all: a file of that name, else a frame of a loaded sheet, with and without a leading "res/".
namespace pictures {
PicturePtr find(std::string_view name);                    // never nothing: a missing one is reported once and drawn as its name
bool exists(std::string_view name);
void onMissing(std::function<void(std::string_view name)>);   // in place of the log line
int alphaAt(std::string_view name, int x, int y);          // 0 to 255, rows from the top; 0 outside
Pixels pixels(std::string_view name);                      // of its whole file, for the system: the window's icon
PicturePtr made(std::string_view name, int width, int height, const uint32_t* pixels);   // QR codes, pictures of trees; multiplied by alpha
PicturePtr qrCode(std::string_view text);                  // black on white, with the rim that readers need
void smooth(std::string_view name, bool smooth);           // off: hard pixels
void drop(std::string_view name);
void dropUnused();
void release();                                            // all pixels that a file has, until they are drawn again
void forget();                                             // looks for all files anew: in another language, after a patch
std::string report();
}  // namespace pictures
