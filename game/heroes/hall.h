#pragma once
#include "game/core/scope.h"

// The hall of worthies before a fight: a tap sends a hero to the army, and the way back leads where the player came from.
void openHall(Fn back);
