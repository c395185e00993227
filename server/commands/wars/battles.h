#pragma once
#include "server/commands/wars/wars.h"

namespace server {

// How a war ends.
void awaitBattle(Player& keeper, const War&);              // when it is due it is fought, and all hear what has come of it
void endWar(Player& keeper, const War&);                   // whoever is there or on his way turns back
bool hasArmyIn(const Player&, const War&);

}  // namespace server
