#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// What lies between the buildings of the city, squares, homes and the wall: they grow with the palace, from a village to a capital. The land and its
// trees are those of the season.
void showTown(const Widget& map, int palace);
void celebrateTown(Scope&, const Widget& map);             // fireworks over the part that the player sees
