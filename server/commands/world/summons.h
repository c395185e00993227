#pragma once
#include "server/player.h"

namespace server {

void addSummons(Json& castle, int64_t begun, int64_t now); // to its record on the map, while it lasts: how many may still come
int64_t officersCall(const Json& person, int64_t now);     // when one of the made-up players last did
int64_t ownCall(const Player&);                            // the same for himself; 0 without one

}  // namespace server
