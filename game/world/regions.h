#pragma once
#include "engine/json.h"
#include "game/config/spot.h"

// The ground around the famous towns of the centre belongs to whoever holds them.
enum class Region { Free, Own, Foreign };
Region regionAt(Spot);                                     // free until the towns are known
void keepRegions(const Json& towns);                       // as the answer about the centre lists them
