#pragma once
#include <functional>

#include "game/world/land.h"

// To where a task is done: the map moves there, and the hand points at it.
void seekLand(std::function<bool(const Land&)> isWanted);  // the weakest near his castle, else on the way from there to the capital
void seekCastle(int64_t castleId);                         // the server has chosen it
void seekTown(int level);                                  // the nearest in his area
