#pragma once
#include <array>

#include "engine/json.h"

// How fast the player's armies march. The server decides; this is what screens foretell. Lands are those of the target.
// By technology, VIP, the talent for marches, buffs, and a house of his famous town: 0.1 for ten percent.
std::array<double, 5> getReducePerMarch(int landType);
double battle_getAtkMoveSpeed(int landType);               // fields a second
struct MarchPurpose {
  bool fetchesSoldiers = false;
};
// Seconds between two castle ids; nothing stands for the player's own.
int64_t battle_getDtTime(Json to, Json from, int landType, MarchPurpose = {});
