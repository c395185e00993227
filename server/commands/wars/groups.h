#pragma once
#include "game/config/ids.h"
#include "server/player.h"

namespace server {

// Wars that several armies fight together, his own and those of others around him.
Json warsOf(const Player&);
BATTLE_TYPE::Id kindOf(const Json& war);
Json attackerOf(const Player&, const Json& war);           // the lord who has begun it, or one of the state
Json withForces(Player&, Json war);                        // atk_blood and def_blood: the soldiers of both sides
int64_t soldiersOf(const Json& heroes);
void joinWars(Player&);                                    // who is new finds the wars of those who have come before: none is there twice

}  // namespace server
