#pragma once
#include <cstdint>
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basics.h"

struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t> rgba;                              // rows from the top; colours multiplied by alpha
  uint32_t at(int x, int y) const { return rgba[static_cast<size_t>(y * width + x)]; }
};

// What a window shows: rows from the top, blue first. It takes the picture from there.
struct Pane {
  uint32_t* pixels = nullptr;
  int width = 0, height = 0, pitch = 0;                    // pitch: pixels from a row to the next
  int number = 0;                                          // another one when it has lost what it showed
  bool operator==(const Pane&) const = default;
};

Rect solidBox(const Pixels&);                              // a large one in which nothing shines through, from the upper left
Pixels withoutEdge(const Pixels&);                         // a pixel less on each side
Pixels halved(const Pixels&);                              // each is the mean of four; an odd last row or column counts twice

// A PNG or JPG file. Without width when it is damaged, or wider or higher than the atlas takes.
Size imageSize(std::string_view path);
Pixels readImage(std::string_view path);

// The painter's file of pictures. Each is packed for itself, so that one is read without the others.
class PackedPixels {
 public:
  struct Place {
    int64_t from = 0, length = 0;                          // bytes of the file
    int width = 0, height = 0;
  };
  explicit PackedPixels(const std::string& path);          // stays open: what is painted anew doesn't mix with it
  Pixels read(const Place&);                               // without width when it is damaged

 private:
  std::ifstream file;
  int64_t length = 0;
};
