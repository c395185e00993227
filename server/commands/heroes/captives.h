#pragma once
#include "server/player.h"

namespace server {

Json captives(const Player&);                              // generals who wait in his hall until they flee
void imprison(Player&, int64_t general, bool byLady = false);
void release(Player&, int64_t general);                    // he serves the player no more
bool wonByLady(const Player&, int64_t general);

}  // namespace server
