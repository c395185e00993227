#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/text/font.h"

// What the layouter needs of the faces. Lengths are for letters of size 1.
struct Letter {
  enum class Kind : uint8_t { Unknown, Plain, Joined, Shaped };   // Joined: changes the letter before it; Shaped: its script has rules
  uint32_t glyph = 0;
  uint16_t face = 0;
  Kind kind = Kind::Unknown;
  float advance = 0;
};
const Letter& letterOf(FontId, char32_t);

// Letters that work on each other: marks, emoji made of several signs, scripts that join. From left to right.
struct ShapedGlyph {
  uint32_t glyph = 0;
  uint16_t face = 0xffff;                                  // none
  int sign = 0;                                            // the first of those that it stands for
  float advance = 0;
  Point by{};
};
std::vector<ShapedGlyph> shape(FontId, std::u32string_view);

// A glyph as it lies in the atlas, made for one size in pixels.
struct GlyphImage {
  AtlasSpot spot{};                                        // without width: nothing to see
  int left = 0, top = 0;                                   // from the pen to its upper left corner, in pixels, y upwards
  bool colored = false;                                    // emoji keep their own colours
  mutable int64_t used = 0;                                // Atlas::drawing when it was last drawn
};
const GlyphImage& glyphImage(uint16_t face, uint32_t glyph, float pixels, float outline);
uint32_t glyphAge();                                       // ask before drawing: when it has grown, images were dropped, so look them up again
