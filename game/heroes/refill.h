#pragma once
#include "game/core/scope.h"
#include "game/player/hero.h"

// New soldiers for a hero: those on the wall get them for gold, after a question, all others from the city.
struct Refill {
  int screen = 0;                                          // UI_TYPE, where it isn't the one of his duty
  Fn done{};                                               // the hero has them
};
void refill(Scope&, const Hero&, const Refill& = {});
