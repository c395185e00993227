#pragma once
#include "game/core/scope.h"
#include "game/player/hero.h"

// New soldiers for a hero: those on the wall get them for gold, after a question, all others from the city.
void refill(Scope&, const Hero&);
