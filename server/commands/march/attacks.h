#pragma once
#include "game/world/land.h"
#include "server/fight.h"

namespace server {

Troops defendersOf(const Player&, const Land&);            // of a camp, a town or another player's castle
std::string lootOf(const Player&, const Land&);            // what there is to be won, as luck will have it
void beatCamp(Player&, const Land&);                       // they are gone for a while

}  // namespace server
