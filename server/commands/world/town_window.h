#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

Json townRecord(Player&, const Land& town);                // what its window and the lists of a state tell of it

}  // namespace server
