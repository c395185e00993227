#pragma once
#include "engine/json.h"

// The famous city near the player's castle, in the centre of the world. Its houses serve him while his state holds it.
namespace Uinfo {
Json getMyPlayerCptBelong();                               // its record, or an empty one
void updatePlayerCpt(const Json& castleId);                // asks for the one near that castle
void checkRefreshCpt();                                    // the same for his own castle, once in a session that plays the new imperial city
void setMyPlayerCptBelong(const Json& city, bool needRefresh = false);   // something has changed in that city; needRefresh: ask again
}  // namespace Uinfo
