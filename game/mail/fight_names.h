#pragma once
#include <string>

#include "engine/json.h"

// What reports say of a fight: {uid_atk, atk_state, uname_atk, land_type_atk, land_lv_atk, castle_id_atk, ..., the same with def, btype, win}.
enum class Viewer { Attacker, Defender, Other };
Viewer viewerOf(const Json& fight);                        // the player: by himself, else by his state
std::string partyName(const Json& fight, const char* side);   // "atk" or "def": a player, a town, or who else lives on the map

namespace FightKind {                                      // btype that no march has, beside BATTLE_TYPE
enum Id : int { RANGE = 103, CASTLES = 179 };
}
