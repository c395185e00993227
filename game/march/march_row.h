#pragma once
#include <optional>

#include "game/heroes/marches.h"
#include "game/ui/widget.h"

// A march or an idle hero in a cell "MapHeroItem2": who, what they do, how long still, and what can be done about it.
struct MarchRow {
  std::vector<int> heroes{};
  std::optional<March> march{};                            // none: he is idle
};
void drawMarchRow(Scope&, const Widget& cell, const MarchRow&);
