#pragma once
#include <vector>

#include "game/core/scope.h"
#include "game/player/hero.h"

// New soldiers for a hero: those on the wall get them for gold, after a question, all others from the city.
struct Refill {
  int screen = 0;                                          // UI_TYPE, where it isn't the one of his duty
  Fn done{};                                               // the hero has them
};
void refill(Scope&, const Hero&, const Refill& = {});

// Before a fight, from the city as far as it has some, unasked. anybody: somebody has got any.
void refillAll(Scope&, std::vector<int> heroes, std::function<void(bool anybody)> then);
