#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

bool isTaken(const Player&, const Land&);                  // somebody else gathers there
int64_t priceToSeize(const Player&, const Land&);          // gold, when he is of the player's state

}  // namespace server
