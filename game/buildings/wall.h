#pragma once
#include "game/items/items.h"
#include "game/net/ask.h"

// The guards of the wall, who serve there beside the player's heroes. Every change is told by WALL_UPDATE.
namespace Wall {
const Json& guards();                                      // by their seats
int64_t places();                                          // how many the wall holds
int64_t wait();                                            // seconds until the next can be recruited; 0 and below: now
Items cureCost(), trainingCost();                          // of one guard

// What its commands answer, for Request::store().
void take(const Reply&);                                   // the guards and the wall, as after recruiting
void takeGuards(const Reply&);                             // only guards who have changed
void endWait();
}  // namespace Wall
