#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// What lies between the buildings of the city, squares, homes and the wall: they grow with the palace, from a village to a capital. The land and its
// trees are those of the season, 1 to 4 as on the map of the world; 0: none is known.
void showTown(const Widget& map, int palace, int season);
void celebrateTown(Scope&, const Widget& map);             // fireworks over the part that the player sees
