#pragma once
#include "server/player.h"

// How often a player has done something today; each day begins anew.
int64_t doneToday(const Player&, std::string_view what);
void countToday(Player&, std::string_view what);           // once more
int64_t weekOf(int64_t now);                               // its number; they begin on Mondays
