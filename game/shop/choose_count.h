#pragma once
#include "game/core/scope.h"
#include "game/items/items.h"

// How many of something the player buys. With either answer the window closes.
struct CountOffer {
  int item = 0;
  int64_t most = 1;
  std::function<Runs(int64_t count)> cost{};
  std::function<void(int64_t count)> buy{}, buyAndUse{};   // buyAndUse is only offered for what can be used
};
void chooseCount(Scope&, CountOffer);

int64_t mostAtOnce(int item);                              // of goods for gold
Runs goldCost(int64_t price);                              // red when he has less
Runs pointsCost(int64_t price, int64_t held);              // the same in points of some kind
