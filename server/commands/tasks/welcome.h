#pragma once
#include "server/player.h"

namespace server {

// A lord is new, and others notice: what they say, write and send stands in server/world/welcome.json.
bool isNewcomer(const Player&);                           // in his first hours, when what is for grown lords waits
void welcome(Player&, std::string_view when, int64_t number);   // "level", a "task" that is done, or "day": the second on which he comes

}  // namespace server
