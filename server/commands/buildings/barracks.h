#pragma once
#include "server/player.h"

namespace server {

int64_t roomForSoldiers(const Player&, int64_t troop);     // in all barracks that take them, beside those who are there or in training

}  // namespace server
