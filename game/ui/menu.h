#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// A few lines to choose from, at the button that opens them. The next touch elsewhere closes it.
struct Menu {
  std::vector<std::string> lines{};
  int chosen = 0;                                          // the line with the tick, counted from 1
  std::function<void(int line)> take{};                    // also the one with the tick
  Fn gone{};                                               // with a choice or without
};
void openMenu(Scope&, const Widget& beside, Menu);
