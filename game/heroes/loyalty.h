#pragma once
#include "game/core/scope.h"

constexpr int kLoyal = 100;                                // he can't become more so
void offerGift(Scope&, int hero);                          // to a general of the states, whom it makes more loyal; the server names the price
