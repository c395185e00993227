#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// What becomes of the cities of the imperial season; their records are those of built_cities.h.
Json innerCastleRecord(Player&, const Land& city);         // what "getCastleInfo" adds about it
void changeHands(Player&, const Land& city);               // another state has won it
void buildCapital(Player& everybody, int64_t state);       // what its people bring for one that was founded, a hundredth at a time
bool isHisCity(const Player&, const Land&);                // one of them, and his state holds it

}  // namespace server
