#pragma once
#include "server/player.h"

namespace server {

Json slotsOf(const Player&, int64_t hero);                 // his books: the normal one, then the legendary one; an empty place is an empty record

}  // namespace server
