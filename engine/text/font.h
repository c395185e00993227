#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/basics.h"

// A face of the theme: "sans", "sans-bold", "serif", "serif-bold", "brush". Signs it lacks come from the others, then from any the system has.
using FontId = uint16_t;
namespace fonts {
FontId find(std::string_view name);                        // an unknown name is reported once and reads as "sans"
void define(std::string_view name, std::string_view family, bool bold = false);   // families as the system knows them, or a file
}  // namespace fonts

struct TextStyle {
  FontId font = 0;                                         // "sans"
  float size = 24;
  Color color = kWhite;
  std::optional<Color> lower{};                            // the colour turns into this one towards the foot of the letters
  int opacity = 255;
  Color outline = kBlack;
  float outlineWidth = 0;                                  // 0: none
  Color shadow = kBlack;
  Point shadowBy{};                                        // 0, 0: none
  float spacing = 0;                                       // between two letters
  bool operator==(const TextStyle&) const = default;
};
