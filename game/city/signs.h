#pragma once
#include <optional>
#include <string>

#include "game/core/scope.h"

// What floats over a place of the town and wants to be tapped.
namespace BuildingManager {
// A picture in a bubble, one a place: the first stays until it is taken away. Nothing where nothing stands.
void add_BuildingBubble(int pos, std::string_view picture, Fn tap);
void remove_BuildingBubble(int pos);
}  // namespace BuildingManager

// A few characters over a building, decided anew each second. A tap takes them away until then.
struct Hint {
  std::string text;
  Fn tap;
};
void hint(Scope&, int building, std::function<std::optional<Hint>()> decide);
