#pragma once
#include "server/player.h"

// With a free speed-up that monsters have left, for what the building at that position makes.
Json helpProduction(Player&, int pos, int64_t seconds);
int64_t shortenRecruiting(Player&, int pos, int64_t seconds);           // in that barracks; answers by how many, 0 when nobody is in training
