#pragma once
#include "server/player.h"

namespace server {

void followReigns(Player&);   // from now on each state of the season has a king for some days, then he can be challenged

}  // namespace server
