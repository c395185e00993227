#pragma once
#include <vector>

#include "game/world/land.h"
#include "server/commands/wars/wars.h"

namespace server {

// What a won war changes on the map.
bool isTown(const Land&);                                  // that a state can win: the capital has a war of its own
bool isGuarded(const Land&);                               // the seat of a state, which nobody can win
int64_t levelAsTown(const Land&);                          // as tasks and activities call it
void conquer(Player&, const War&, const Land&, bool hasFought, const std::vector<Player*>& allies);
void winBack(Player&);                                     // each fourth hour: a town of his state; of others more, the more they have lost
void tellAllMaps(const Player&, Spot);                     // that what stands there has another master

}  // namespace server
