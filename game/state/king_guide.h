#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"

// What a new king is led through. The server keeps the step.
namespace KingStep {
enum Id : int { Name = 1, Naming = 2, Named = 3, Officials = 4, General = 5, Privileges = 6 };
}
namespace EventName {
inline constexpr Event KING_GUIDE_STEP{"king_guide_step"}; // the script of this step begins
inline constexpr Event KING_GUIDE_HAND{"king_guide_hand"}; // the screen that has the control of this step points at it
inline constexpr Event THRONE_CLAIMED{"throne_claimed"};   // by him: the emblem of a new state flies into the flag
}  // namespace EventName

namespace Uinfo {
void synchronizate_StateIndependenceGuideStep(Scope&);     // he has seen a step
}
int nextKingStep(int asked, const Json& independence);     // 0: none
void guideKing(int asked = 0);                             // he has come to that step, or has only opened a screen on his way
void beginKingGuide();
void pointForKing(Scope&);                                 // at the control of the step that runs
