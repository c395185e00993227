#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// Where gold is bought for real money: a page of the VIP panel.
class ChargePage {
 public:
  ChargePage(Widget page, Scope& shown);
  void open(int64_t navigation);                           // what the gold is for, as the server numbers it; 0: nothing
  void tellWish() const;                                   // lets the server say something about that

 private:
  void tellDaysLeft() const;

  Widget ui;
  Scope& shown;
  int64_t goal = 0;
};
