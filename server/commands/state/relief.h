#pragma once
#include "server/player.h"

namespace server {

int64_t rebuildsLeft(const Player&);                       // with the better goods: one for each level of his storehouse
bool awaitsRelief(const Player&);                          // he hasn't taken it yet
void offerRelief(Player&);                                 // his castle was broken; the goods wait for him until he takes them

}  // namespace server
