#pragma once
#include "server/player.h"

namespace server {

void woundGuards(Player&, const Json& fought);             // as the log of a fight over the city leaves them

}  // namespace server
