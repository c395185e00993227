#pragma once
#include "server/player.h"

namespace server {

// Fights that can be watched again: his last ones, by the numbers that their reports name.
int64_t nextFight(const Player&);                          // the number for fight()
void keepFight(Player&, int64_t number, const Json& log);
Json foughtBefore(const Player&, int64_t number);          // its log without the blows, which is kept longer; nothing when it is forgotten

}  // namespace server
