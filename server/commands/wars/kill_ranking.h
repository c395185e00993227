#pragma once
#include "server/player.h"

namespace server {

// What the heroes of the last capital war have done, and what their lords get for it.
struct WarReward {
  int64_t points = 0, fragments = 0;                       // blood-war points; of the jade seal
};
WarReward warReward(const Player&);

}  // namespace server
