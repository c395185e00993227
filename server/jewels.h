#pragma once
#include "engine/json.h"

namespace server {

// The jewels of heroes as they grow: what one gives follows from its kind, its number and its level. Some say themselves of which suit they are, and
// which troop that serves.
inline constexpr const char *kOfSuit = "of_suit", *kServes = "serves";
Json newJewel(int64_t kind);                               // without a number; nothing when nobody knows that kind
void complete(Json& jewel);                                // with its lines and its experience
int levelOfJewel(int quality, int64_t experience);

}  // namespace server
