#pragma once
#include "server/player.h"

namespace server {

Json robesOf(const Player&, int64_t hero);                 // that he has: skid, and status 1 for the one he wears
bool hasRobe(const Player&, int64_t robe);

}  // namespace server
