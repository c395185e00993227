#pragma once
#include <functional>
#include <vector>

#include "game/core/scope.h"
#include "game/ui/widget.h"

struct LightStep {
  int cell;
  int updates = 1;                                         // until it gets there
};

// From the first of so many cells around them, and slower and slower in the last steps. changes: from which step on it takes how many updates.
std::vector<LightStep> lightAround(int cells, int steps, std::initializer_list<std::pair<int, int>> changes = {});

// A light that runs over the cells of a prize board. It fits itself around each, and stays on the last. Nothing else can be touched meanwhile.
void runLight(Scope&, const Widget& light, std::function<Widget(int cell)> cellOf, std::vector<LightStep>, Fn arrived);
