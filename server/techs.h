#pragma once
#include "server/player.h"

namespace server {

// What a player's technologies bring.
int64_t techValue(const Player&, int64_t type);            // the best of that kind, 0 without one
double techRate(const Player&, int64_t type);              // the same for those that are rates

}  // namespace server
