#pragma once
#include "game/player/hero_growth.h"

// The same of the player's own heroes, with what his ladies and robes bring them.
namespace ConfigData {
Growth getHeroMaxInc(const Json& hero);
Growth std_getHeroInc(const Json& hero, int quality = 0);
}  // namespace ConfigData
