#pragma once
#include <optional>

#include "game/world/land.h"

// The capital and the wars over it, as the server last told.
namespace Capital {
enum class Phase { Quiet, War, Banquet, Waiting };         // Banquet: the victors feast, and treasures lie around it. Waiting: for the next war
Phase phase();
int holder();                                              // the state; 0 without one
std::optional<int64_t> wars();                             // so many there have been; nothing before it is known
void openDetail(Land);                                     // of the capital; while they fight, the war
bool opensWindow();                                        // a tap on it offers what can be done there, and not the detail at once
}  // namespace Capital
