#pragma once
#include "server/player.h"

namespace server {

Json slotsOf(const Player&, int64_t hero);                 // his books: the normal one, then the legendary one; an empty place is an empty record
bool hasRead(const Player&, int64_t hero, int64_t skill);  // a BookSkill; the better ones take both books

}  // namespace server
