#pragma once
#include "server/player.h"

namespace server {

Json seasonYield(const Player&);                           // what the season adds to each resource of the fields, as parts of it

}  // namespace server
