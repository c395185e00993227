#pragma once
#include "server/player.h"

namespace server {

// What that house gives the player now, as hasSpecialBuilding() tells his client: a CPT_BUILDING_TYPE of the famous city near his castle, or a
// ritual in the capital of his state. resource: what he gathers, for the altar.
int64_t houseValue(const Player&, int house, int64_t resource = 0);

}  // namespace server
