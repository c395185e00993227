#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// A tab of the treasure bowl: silver, wood and food are packed into bales, five of each, and each brings more than the one before.
class BowlBales {
 public:
  BowlBales(Widget dialog, Scope& opening);
  void reset();                                            // back to the choice
  void fetch(Fn then);                                     // what is offered now

 private:
  void choose(int packet);
  void draw() const;
  void pack();
  void fly(const Widget& what, const Widget& to, double seconds, float scale, const Fn& then) const;

  Widget ui;
  Scope& shown;
  Json made{}, steps{};                                    // how many of each; what a bale takes and brings, by its number
  int chosen = 0;
};
