#pragma once
#include "engine/json.h"
#include "game/player/info_type.h"

// The records of the player's state, for the floor that keeps them: player, items and state. All others read Uinfo::getInfoFromLocal().
const Json& kept(InfoType::Id);
int64_t changesOf(InfoType::Id);                           // how many there have been: what was worked out of a record holds while it stays
Json& changing(InfoType::Id);                              // to change it where it stands; INFO_CHANGED tells of it in the next update
