#pragma once
#include "server/player.h"

namespace server {

Json workshopJobs(Player&);                                // as the city is told of what buildings make

}  // namespace server
