#pragma once
#include <vector>

#include "game/heroes/hero_types.h"
#include "game/player/hero.h"

// What the screen of a hero was opened for: the duty that it is about, and whom it pages through.
struct HeroMode {
  int id = HERO_OPEN_TYPE::HERO_PANEL;                     // HERO_OPEN_TYPE
  Duty duty = Duty::Army;
  std::vector<Duty> strip{};                               // none: all who could join a line-up of the arena
  bool isShare() const { return id == HERO_OPEN_TYPE::HERO_SHARE; }
  bool isArena() const { return duty == Duty::ArenaAttack || duty == Duty::ArenaDefence; }
  bool joinsArena() const { return isArena() && strip.empty(); }
};
const HeroMode& heroMode(int id);
std::vector<int> heroesOf(const HeroMode&);
int washListOf(const HeroMode&, Duty serves);              // whom "HeroWash" pages through
