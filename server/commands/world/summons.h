#pragma once
#include "server/player.h"

namespace server {

void takePlace(Player&, int64_t caller);                   // he has followed the call of that one

}  // namespace server
