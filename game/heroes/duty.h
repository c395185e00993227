#pragma once
#include <functional>

#include "game/core/scope.h"
#include "game/player/hero.h"
#include "game/player/tech.h"

// Sends him to that duty. Where it is full, the player chooses who leaves, and whether the two exchange their gear. then: once he serves.
void assign(Scope&, int hero, Duty, Fn then = {});
void relieve(Scope&, int hero, Fn then = {});              // he is free again

void chooseReplaced(Scope&, Duty, std::function<void(int hero, bool swapsGear)> then);   // no call when the player turns back
void swapGear(Scope&, int replaced, int hero, Fn then);    // of two heroes in the arena

void tellServes(int hero, bool on = true);
Tech techForPlace(int place);                              // that opens that place in the army; nothing for the first and the last
