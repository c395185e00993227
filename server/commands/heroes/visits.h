#pragma once
#include "server/player.h"

namespace server {

void nearDivineHeroes(Player&, int64_t percent);           // what brings him closer to the visits that are not always open

}  // namespace server
