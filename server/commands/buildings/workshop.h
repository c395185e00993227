#pragma once
#include "server/player.h"

Json workshopJobs(Player&);                                // as the city is told of what buildings make
