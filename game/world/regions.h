#pragma once
#include <vector>

#include "game/world/land.h"

// The ground around the famous towns of the centre belongs to whoever holds them.
enum class Region { Free, Own, Foreign };
Region regionAt(Spot);                                     // free until the towns are known
void keepRegions(std::vector<Land> towns);                 // as the answer about the centre lists them
