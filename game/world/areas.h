#pragma once
#include <string>

#include "engine/json.h"

// The 25 areas of the world, by Spot::area(). Many are closed at first; a state opens them with its level and its victories.
namespace Areas {
Json record(int area);                                     // "ustate" holds it, its seat stands at pos_x, pos_y; nothing before it is known
bool isOpen(int area);                                     // the view may jump there
bool isOpenForCastles(int area);
std::string name(int area);                                // "豫州"
}  // namespace Areas
