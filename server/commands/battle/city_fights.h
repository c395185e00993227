#pragma once
#include "server/fight.h"

namespace server {

// The same as fight(), for a city: there the bonuses of the day count, for lords on either side.
Json cityFight(const Player&, std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number);
// For a town, between states: on some days it brings twice the prestige.
Json stateFight(const Player&, std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number);
Troops thinned(const Player&, Troops enemies);             // bandits and whoever marches against him, while something keeps some away

}  // namespace server
