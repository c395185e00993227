#pragma once
#include "game/items/items.h"
#include "game/ui/run_light.h"

// What the visits to heroes and the draw of jewels share: a board of 25 prizes in the layout HeroVisitSub, and the prizes of ten draws.
constexpr int kPrizes = 25, kItemPrizes = 16;              // items stand around the others
Widget prizeCell(const Widget& ui, int cell);              // counted from 1
void drawPrize(const Widget& cell, const Item&, int quality);   // in the frame that the board gives it
std::vector<LightStep> lightPlan(int cell);                // from the first cell two rounds and on to this one, slower and slower
void lightPrize(Scope&, const Widget& ui, int cell, Fn arrived);   // of a cell that isn't there it arrives at once

struct Prize {
  std::function<void(const Widget& cell)> draw{};          // a cell HeroVisit_cfg_hero
  std::function<void(Fn closed)> meet{};                   // opens a window of its own, for which the next prize waits
};
void revealPrizes(Scope& shown, const Widget& panel, const std::vector<Prize>&);   // one after the other
