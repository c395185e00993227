#pragma once
#include "server/player.h"

namespace server {

bool hasRobe(const Player&, int64_t robe);

}  // namespace server
