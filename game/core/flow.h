#pragma once
#include <vector>

#include "game/core/scope.h"

using Step = std::function<void(Fn done)>;                 // calls done, now or later; a step that doesn't ends the chain

// One step after the other. finally runs at the end, and also when the chain or the scope ends half-way.
// A done that comes twice does nothing.
void play(Scope&, std::vector<Step>, Fn finally = {});

Fn whenAll(int calls, Fn then);                            // then runs with the last of so many calls
