#pragma once
#include <array>
#include <string>

#include "game/ui/widget.h"

// The two who stand on the yard, in a layout with fighter_1 and fighter_2: sparring, or after a duel that one of them has won.
enum class Duel { Goes, LeftWon, RightWon };
void fillYard(const Widget& yard, const std::array<std::string, 2>& kinds, Duel);   // as generalKind() names them
