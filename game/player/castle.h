#pragma once
#include "engine/animation.h"
#include "game/core/events.h"

namespace EventName {
inline constexpr Event CASTLE_DRESSED{"castle_dressed"};   // the player's own has another skin or flag
}  // namespace EventName

AnimationPtr castleLook(int level, int state, int skin = 1);   // a player's castle, as it stands on the map
