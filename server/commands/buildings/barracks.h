#pragma once
#include "server/player.h"

namespace server {

int64_t roomIn(const Player&, int barracks);               // for soldiers, with what they have been extended by for gold

}  // namespace server
