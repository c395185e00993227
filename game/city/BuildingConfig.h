#pragma once
#include "engine/basics.h"

// Where things stand on the map of the city, in its points from the lower left.
namespace BuildingConfig {
inline constexpr Point kInitPosition{-950, -710};          // of the map in the window: the palace stands clear of the bars
Point getBuildingPosition(int type);
}  // namespace BuildingConfig
