#pragma once
#include "server/player.h"

namespace server {

int64_t tire(Player&, int64_t hero);                       // a defeat makes generals less loyal; the answer is by how much, 0 for all others

}  // namespace server
