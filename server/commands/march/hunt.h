#pragma once
#include "server/player.h"

namespace server {

void learnToHunt(Player&, int64_t level, const Json& fought);    // bandits whom he has beaten with few losses are hunted from then on

}  // namespace server
