#pragma once
#include "game/player/hero.h"
#include "server/player.h"

namespace server {

// The counsellor teaches one rank of drill after the other. For each the state beats camps of his, then the lord rises to a level.
int64_t drillCamps(const Player&);                         // the level of those who still have to be beaten, 0 without any
void beatDrillCamp(Player&, int64_t level);

}  // namespace server
