#pragma once
#include "server/player.h"

// How often a player has done something today; each day begins anew.
int64_t doneToday(const Player&, std::string_view what);
void countToday(Player&, std::string_view what);           // once more
