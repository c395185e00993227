#pragma once
#include <string>

#include "server/player.h"

namespace server {

// What a lord has missed since he went, in the words that stand under "night" in server/world/welcome.json.
std::string tellNight(Player&, int64_t day);              // the second on which he comes, the third, ...

}  // namespace server
