#pragma once
#include <optional>

#include "game/core/events.h"
#include "game/world/land.h"

class Request;

namespace EventName {
inline constexpr Event CPT_WAR_RFSH_D{"cpt_war_rfsh_d"};   // the server has told anew how the capital stands: this
}

// The capital and the wars over it, as the server last told. What happens on the field of the war stands in capital_war.h.
namespace Capital {
enum class Phase { Quiet, War, Banquet, Waiting };         // Banquet: the victors feast, and treasures lie around it. Waiting: for the next war
Request question();                                        // asks for all of this; the answer is kept
Phase phase();
int64_t start(), end();                                    // of the phase
bool opensSoon();                                          // the next war, within a day
int holder();                                              // the state; 0 without one
std::optional<int64_t> wars();                             // so many there have been; nothing before it is known
Land land();                                               // as windows about it and marches take it; nothing before it is known
void openDetail(Land);                                     // of the capital; while they fight, the war
bool opensWindow();                                        // a tap on it offers what can be done there, and not the detail at once
void sendHeroes();                                         // the player chooses who goes to the war
}  // namespace Capital
