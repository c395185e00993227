#pragma once
#include <vector>

#include "game/world/land.h"

// The centre of the world in an imperial season, where states win field by field.
namespace Territory {
bool mayOccupy(Spot);                                      // it lies beside land of the player's state
void flash();                                              // lights up the free fields in sight of which that is true
void fetch(Fn then = {});                                  // whether the season runs, and this. then: only after an answer
int64_t opening();                                         // of the new imperial city, once it is announced
}  // namespace Territory
std::vector<Spot> fieldsAround(const std::vector<Spot>&);  // all that touch these, corners included
