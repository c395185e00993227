#pragma once
#include <functional>
#include <vector>

#include "game/ui/widget.h"

void drawPlace(const Widget& cell, int hero, bool chosen); // HeroDetail_item; 0 is an empty place

std::vector<int> allHeroes();                              // whom the player has: the army, the wall, the office, then the idle ones

// The heroes to page through, on a widget hero_strip.
class HeroStrip {
 public:
  HeroStrip(const Widget& strip, std::function<void(int hero)> chosen);   // never for the one who is chosen already
  void show(const std::vector<int>& heroes, int chosen, size_t places = 0);   // places: empty ones follow
  void scrollToChosen() const;

 private:
  Widget strip;
  std::function<void(int hero)> act;
  std::vector<int> heroes;
  int chosen = 0;
};
