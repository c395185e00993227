#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/draw/pixels.h"

// Lays an upright picture over what is there, smoothly stretched: the same pixels as pixman's, in half its time.
class Stretcher {
 public:
  static bool works();                                     // on this processor
  struct Way {                                             // through the picture, in 65536ths of its pixels: from the middle of the first one
    int64_t start, step;                                   // for each pixel that is drawn
    int64_t at(int pixel) const { return start + step * pixel; }
  };
  struct Tint {
    int alpha = 255;
    std::array<uint32_t, 4> color{256, 256, 256, 256};    // 256ths of each
    bool operator==(const Tint&) const = default;
  };
  struct Share {                                           // of two pixels beside each other
    int column, both;                                      // of the first in the lower half, of the next in the upper: 128 together
  };
  // False when it would look beyond the edge of the picture. to: the upper left pixel, in a picture so wide.
  bool draw(const Pixels& from, Way across, Way down, const Tint& tint, int width, int height, uint32_t* to, int pitch);

 private:
  std::vector<Share> shares;                               // for each pixel of a line
  std::vector<uint16_t> line;                              // what lies between two lines of the picture, 128 times as bright
};
