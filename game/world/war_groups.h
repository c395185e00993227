#pragma once
#include "game/core/scope.h"

namespace EventName {
inline constexpr Event NATION_WAR_END{"nation_war_end"};   // one of the groups has fought
}

// Who gathers for the wars of states over towns of the map: the groups that concern the player's state, as the server lists them.
namespace WarGroups {
Json at(const Json& castleId);                             // those against that town
void fetch(Fn then = {});
void declare(Scope&, const Json& land);                    // asks him whether to begin one there, and leads him to it
}  // namespace WarGroups
