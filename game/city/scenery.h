#pragma once
#include "game/ui/widget.h"

// Flags, clouds with their shadows, and birds over the map of the city. Small devices do without.
void addScenery(const Widget& map);
