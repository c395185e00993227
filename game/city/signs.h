#pragma once
#include <optional>
#include <string>

#include "game/core/scope.h"

// A few characters over a building, decided anew each second. A tap takes them away until then.
struct Hint {
  std::string text;
  Fn tap;
};
bool hasSign(int building);                                // one of these, or a bubble
void hint(Scope&, int building, std::function<std::optional<Hint>()> decide);
