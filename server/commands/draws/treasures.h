#pragma once
#include "server/player.h"

namespace server {

// Ancient treasures, while their activity runs: lords find them in ruins, and keep them in their castles on the map.
bool huntsTreasures(const Player&);                        // it runs
void addTreasures(const Player&, Json& castle);            // to the record of a lord's castle
void findTreasure(Player&);
void robTreasure(Player&, const Json& castle);             // of a lord whom he has beaten
bool storesTreasures(const Player&);                       // in his castle, until they are all together: nothing else is robbed there
void loseTreasures(Player&);                               // it has fallen: he loses some, and has a short peace

}  // namespace server
