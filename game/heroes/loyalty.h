#pragma once
#include "game/core/scope.h"

void offerGift(Scope&, int hero);                          // to a general of the states, whom it makes more loyal; the server names the price
