#pragma once
#include <set>
#include <vector>

#include "game/world/land.h"
#include "server/commands/wars/wars.h"
#include "server/fight.h"
#include "server/marches.h"

namespace server {

// Who fights in a war.
enum class Side { Attackers, Defenders };
// Made-up lords of both states come to a war that a state has begun, and to that of a player once somebody has sent heroes there: each minute to the
// side that is behind, so that it is decided by many. Each of them fights in one at a time.
War callLords(Player& keeper, War);
enum class Muster { Arrived, InTime };                     // InTime: also who is on his way and will be there
Troops sideOf(Player& keeper, const War&, Side, Muster = Muster::Arrived);   // all of them: his own heroes stand before the others
std::vector<Player*> alliesIn(const Player& keeper, const War&, Side);   // lords of other accounts
Troops ownTroops(const Player&, const War&, Side, Muster = Muster::Arrived);   // those of one lord
bool hasArrived(const Player&, const Army&, const War&);
int64_t lordsWith(const Player&, const War&);              // made-up ones, who come one after the other
std::set<int64_t> lordsAtWar(const Player&);               // the made-up ones who fight anywhere

Json attackerOf(const Player&, const War&);                // the lord who has begun it, or one of the state
Json withForces(Player&, const War&);                      // its record with atk_blood and def_blood: the soldiers of both sides as they will be
int64_t soldiersOf(const Json& heroes);
int64_t soldiersAgainst(Player&, const Land& town);        // of the lords who would defend it if he declared war now, beside its guards

}  // namespace server
