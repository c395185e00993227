#pragma once
#include "engine/node.h"
#include "game/world/projection.h"

// The land of an area as one small picture: its water, woods, mountains and roads as they are, at their place in that projection. It is painted
// bit by bit, and shows once it is done; all that show the same area share it.
NodePtr reliefOf(int area, const Projection&);
