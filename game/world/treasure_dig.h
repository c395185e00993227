#pragma once
#include "game/core/scope.h"

// Treasures lie in the ground around the capital while the victors feast. Digging costs points, and fewest where his clue leads.
void digAt(Scope&, const Json& castleId, Fn done);         // done: something or nothing has been found, and he has been told
