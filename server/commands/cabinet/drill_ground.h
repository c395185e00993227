#pragma once
#include "server/player.h"

namespace server {

int64_t drilled(const Player&, int64_t hero, int64_t exp); // what he learns from a fight, with his seat in the drill ground

}  // namespace server
