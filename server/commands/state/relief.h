#pragma once
#include "server/player.h"

namespace server {

void offerRelief(Player&);                                 // his castle was broken; the goods wait for him until he takes them

}  // namespace server
