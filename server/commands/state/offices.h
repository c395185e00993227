#pragma once
#include "server/player.h"

Json officialsOf(const Player&, int64_t state);            // as clients know them
