#pragma once
#include "engine/json.h"
#include "game/player/info_type.h"

namespace Uinfo {
// What the server says about the player: fresh at each login, loaded before the game is entered. To bring it up to date: refetch().
// Records are as the server sent them; info_type.h says of which kinds the whole reply. of: one hero or one position, of kinds that have such parts.
Json getInfoFromLocal(InfoType::Id, const Json& of = {});
}  // namespace Uinfo
