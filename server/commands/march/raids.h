#pragma once
#include "server/fight.h"

namespace server {

Json enemyOf(const Player&);                               // a lord of another state: about as strong as the player, and from nearby
Troops garrison(const Player&);                            // who defends his castle: the guards of the wall, and his heroes at home
void keepAttacks(Player&, const char* source, const Json& attacks);   // all that come now. source: "group", "act139" or "act179"
void tellAttacks(Player&);

}  // namespace server
