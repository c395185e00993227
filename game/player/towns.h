#pragma once
#include "game/config/spot.h"
#include "game/core/events.h"
#include "game/net/ask.h"

namespace EventName {
inline constexpr Event TOWN_CHANGED{"town_changed"};       // more is known of one, by its castle id
}

// What the server tells of a town when it is asked: its lord and soldiers, in an imperial season also how it is built up. All screens share one
// record.
namespace Towns {
Json at(const Json& castleId);                             // as last told; nothing before that
Request question(const Json& castleId);                    // tells it anew
void change(const Json& castleId, const Json& fields);     // that another answer has told
}  // namespace Towns

// The famous city near his castle, in the centre of the world. Its houses serve him while his state holds it.
namespace Uinfo {
Json getMyPlayerCptBelong();                               // its record, or nothing
void updatePlayerCpt(const Json& castleId);                // asks for the one near that castle
void checkRefreshCpt();                                    // the same for his own castle, once in a session that plays the new imperial city
double hasSpecialBuilding(int building, int landType = 0); // what that house gives him now: CPT_BUILDING_TYPE
}  // namespace Uinfo
