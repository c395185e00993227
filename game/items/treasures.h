#pragma once
#include "game/items/gear.h"
#include "game/net/ask.h"

// What treasures of the season share, beside what holds for all gear.
Gear treasureOf(const Json& kind);                         // one as the catalogue has it: a row of season_talisman
bool isOfOneSeason(int64_t quality);                       // else it gives the same in all
bool canHideSkills(int64_t quality);                       // once it has been refined
Json seasonAbility(const Json& kind);                      // the one that wakes in its season
bool wakesNow(const Json& ability);
std::string abilityText(const Json& ability);              // as it is in this season

Request breakUp(const std::string& treasures);             // by their utid, "12,15"; books and tells what they bring
