#pragma once
#include "game/player/hero.h"
#include "game/ui/widget.h"

// Heroes to choose from, each in a hero_store_item. A button shows their aptitudes, or hides them.
class HeroCells {
 public:
  HeroCells(const Widget& button, Fn changed);
  void draw(const Widget& cell, const Hero&) const;
  static void drawEmpty(const Widget& cell, bool isOpen);  // a place where nobody serves
  static void see(int hero);                               // he is no longer new

 private:
  Widget button;
  bool showsGrowth = false;
};
