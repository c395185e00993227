#pragma once
#include "game/items/items.h"

// An icon that rises and flies to where its kind belongs.
struct ItemFlight {
  std::optional<Point> from{};                             // else from the middle of the screen
  bool count = false, name = false;
  Fn then{};                                               // when it has gone
};

namespace MessageManager {
void showItemMoveOne(const Item&, const ItemFlight& = {});
void showItemMoveBulk(const Items&, const ItemFlight& = {}, double interval = 0.4);   // one after the other; then runs with each
void showItemsGet(const Items&, int direction = 1);        // a toast each: gained, -1 spent, else only what it is
}  // namespace MessageManager

namespace UICommon {
void Ani_GetItem(const Items&);                            // all at once, in a row above the middle, and off
void AniGetItemNationWar(const Items&);                    // the same in their frames; they fade where they stand
void showItemClaimOneByOne(const Items&, Point offset = {});   // each in a window of its own, then off
}  // namespace UICommon
