#pragma once
#include "server/player.h"

// Ancient treasures, while their activity runs: lords find them in old mines, and keep them in their castles on the map.
void addTreasures(const Player&, Json& castle);            // to the record of a lord's castle
void findTreasure(Player&);
void robTreasure(Player&, const Json& castle);             // of a lord whom he has beaten
