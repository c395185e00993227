#pragma once
#include <vector>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// In which order a screen lists the heroes, as the player takes it from the menu of a button with the parts lbl_sort and img_sort.
class HeroOrder {
 public:
  HeroOrder(Scope& shown, const Widget& button, Fn changed);
  std::vector<int> sorted(const std::vector<int>& heroes) const;

 private:
  void choose();
  void draw(bool isOpen) const;

  Scope& shown;
  Widget button;
  Fn changed;
  int line = 1;                                            // of the menu
};
