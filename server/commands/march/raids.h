#pragma once
#include "server/fight.h"

namespace server {

Json enemyOf(const Player&);                               // a lord of another state: about as strong as the player, and from nearby
Troops garrison(const Player&);                            // who defends his castle, in the order in which they fight
Json withstand(Player&, Json& log);                        // takeHome() for them all
void keepAttacks(Player&, const char* source, const Json& attacks);   // all that come now. source: "group", "act139" or "act179"
void tellAttacks(Player&);

}  // namespace server
