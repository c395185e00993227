#pragma once
#include "game/config/spot.h"
#include "game/core/scope.h"

void chooseRelocation(Scope&, Spot to);                    // by which order the player's castle moves there, or anywhere; then he confirms it
