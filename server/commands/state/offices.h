#pragma once
#include "server/player.h"

namespace server {

Json officialsOf(const Player&, int64_t state);            // as clients know them

}  // namespace server
