#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// The player's state has won a town: who fought for it can stand for its lord a while, then the one of the highest office is chosen.
void electCastellan(Player&, const Land& town, bool hasFought);

}  // namespace server
