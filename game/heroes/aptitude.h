#pragma once
#include "game/player/hero_growth.h"
#include "game/ui/widget.h"

// How a hero grows, in a panel hero_growth: the sum, the three values, and their triangle.
void drawGrowth(const Widget& panel, const Growth&, int quality);
std::array<Point, 3> growthCorners(const Growth&);         // of attack, defence and soldiers, in the panel "triangle"
