#pragma once
#include "server/player.h"

namespace server {

// What the player's heroes take home from a fight on the map: wounds, prestige, and what they have learned, which the log gains too; their ladies
// grow fonder of who fought for a city, and generals of the states less loyal. The answer is what reports tell of it, by their fields.
Json takeHome(Player&, Json& log);
void earnPrestige(Player&, const Json& log);               // as it says for each of his heroes; takeHome() does it, too

}  // namespace server
