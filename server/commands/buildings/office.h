#pragma once
#include "server/player.h"

void protect(Player&, int64_t kind);                       // his castle, for 1 eight hours, 2 a day; on top of what is left
