#pragma once
#include "server/player.h"

namespace server {

// New soldiers for heroes: from the city, where the lord has ordered it, and for those on the wall.
void fillWhoIsHome(Player&);                               // when there are new ones
int64_t fillGuards(Player&);                               // those of the guards' office get new soldiers; when the next one does, or 0

}  // namespace server
