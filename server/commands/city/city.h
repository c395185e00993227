#pragma once
#include "server/player.h"

namespace server {

void lendSecondTeam(Player&, int64_t days);                // that builds, or the one that he has stays so much longer

}  // namespace server
