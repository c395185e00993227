#pragma once
#include "server/player.h"

namespace server {

int64_t seasonAwake(const Player&);                        // whose treasures show all that is in them: 1 to 6, 0 for none

}  // namespace server
