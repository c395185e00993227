#pragma once
#include "game/core/scope.h"
#include "game/world/land.h"

// What the lords of a state do for its cities, wherever these are shown. castle: as the server tells of it; name: as the player is asked.
void repairCity(Scope&, const Json& castle, const std::string& name, Fn repaired);
void leaveCity(Scope&, const Json& castle, const std::string& name, Fn left);   // he is its lord; without a name where it needs none or has none
