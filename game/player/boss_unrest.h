#pragma once
#include <cstdint>

#include "game/player/player_ids.h"

// The unrest of the tyrant, as the player is told of it.
namespace Uinfo {
struct UnrestOr {
  bool openShop = false;
};
bool checkBossUnrestInfo(UnrestOr = {});                   // it runs, or with openShop its shop is still open
int getBossUnrestStep();
int64_t getBossUnrestStepTime();
}  // namespace Uinfo
