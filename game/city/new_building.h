#pragma once
#include "engine/basics.h"

// The player has a new building or field: a card tells him, then he is led there, and it flies to its place. One after another.
void showNewBuilding(int pos, int type, Fn then = {});
