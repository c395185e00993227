#pragma once
#include "game/net/ask.h"

// Answers that screens often need and that seldom change. Whoever knows of a change marks the entry dirty, and it is asked for again.
// A refusal is kept like any answer: a screen that can't do without a better one marks it dirty, too.
namespace Cache {
enum Id : int {
  FREE_UNLOCK_BUILDING_TEAM = 1,
  VIP_SHOP_INFO = 2,
  VIP_GIFT_BUY_INFO = 3,
  GOLD_SHOP_SELLS_MILITARY = 4,
  GOLD_SHOP_SELLS_OTHER = 5,
  MAP_COLLECT = 6,
  GOLD_SHOP_SELLS_SKIN = 7
};
}
namespace LocalCache {
void safeGet(Scope&, Cache::Id, OnReply);                  // at once when it is clean; also refusals
Reply get(Cache::Id);                                      // the latest, or nothing
void setDirty(Cache::Id);
void setData(Cache::Id, Reply);                            // known from elsewhere, and clean
void clearData(Cache::Id);
}  // namespace LocalCache
