#pragma once
#include "server/player.h"

Json newHero(Player&, int64_t id);                         // joins him; nothing when he is there already
