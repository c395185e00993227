#pragma once
#include "server/player.h"

// What the player pays with: resources, gold and items. Prices and rewards read "1|500,10|20", as in the configuration.
bool pay(Player&, std::string_view price);                 // takes nothing when he lacks some of it
void give(Player&, std::string_view reward);
Json tooPoor(std::string_view price);                      // the refusal that names what is needed

int64_t goldFor(int64_t seconds, int64_t aMinute);         // to have at once what would take so long
bool payGold(Player&, int64_t price);
