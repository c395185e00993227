#pragma once
#include "server/player.h"

namespace server {

void addBlessing(const Player&, Json& hero);               // of today, to a hero on duty

}  // namespace server
