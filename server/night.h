#pragma once
#include <string>

#include "server/player.h"

namespace server {

// What a lord has missed since he went, in the words that stand under "night" in server/world/welcome.json.
std::string tellNight(Player&);

}  // namespace server
