#pragma once
#include "server/player.h"

namespace server {

// What the heroes of the last capital war have done, and what their lords get for it.
struct WarReward {
  int64_t points = 0, fragments = 0;                       // blood-war points; of the jade seal
  int64_t kills = 0, rank = 0;                             // soldiers; 0: nobody of his has beaten a hero
};
WarReward earnedBy(const Player&, int64_t lord);           // by anybody, also while he is away
int64_t piecesOf(const Player&, int64_t pieces);           // for the king of a season the seal breaks into twice as many

}  // namespace server
