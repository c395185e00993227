#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/config/spot.h"

// A way of an army on the map: dashes flow along it, and while it is under way those who march on it show.
struct MarchLine {
  enum Color { Yellow, Green, Red } color = Green;
  Spot from{}, to{};
  int64_t start = 0, end = 0;                              // without an end nobody marches on it
  int state = 0;
  std::vector<std::string> names{};                        // an army for each, one behind the other
};
namespace MarchLines {
void put(std::string_view name, const MarchLine&);         // in place of what had that name
void drop(std::string_view name);
}  // namespace MarchLines
