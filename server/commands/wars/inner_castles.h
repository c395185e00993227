#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// The cities of the imperial season, which states build up, furnish and make their capital. Each is one record for all who play.
// Its "castle_lv" is 1 to 6, its "capital_lv" 1 while it becomes the capital of its state, then 2.
Json innerCastle(const Player&, Spot);
void keepInnerCastle(Player&, Spot, const Json& castle);
Json innerCastleRecord(Player&, const Land& city);         // what "getCastleInfo" adds about it
void changeHands(Player&, const Land& city);               // another state has won it
bool isHisCity(const Player&, const Land&);                // one of them, and his state holds it

// Its houses: the inner ones by "0", the outer ones by "1".
Json housesOf(const Player&, Spot);

}  // namespace server
