#pragma once
#include "server/player.h"

namespace server {

Json guardsOf(const Player&);                              // as fight() takes them, with their wounds
void woundGuards(Player&, const Json& fought);             // as the log of a fight over the city leaves them

}  // namespace server
