#pragma once
#include "game/world/land.h"
#include "server/player.h"

namespace server {

// What a town makes for the people of the state that holds it: its goods, what a levy costs, and since when, for this player.
void addOutput(Player&, const Land& town, Json& record);
Json rareHarvest(const Player&);                           // its activity; nothing outside of its hours
int64_t rareHarvestTurns(const Player&);                   // when that is over, or the next one is announced

}  // namespace server
