/*
 * Reads step and time of the unrest from the value of activity 179, a text with the step first.
 * Nothing is stored here, so each question sees the activity as it is kept now.
 */
#include "game/player/boss_unrest.h"

#include "game/core/rows.h"
#include "game/player/activity.h"

namespace {

std::array<int64_t, 2> bossUnrest() {                      // step and time; 0 while there is none
  constexpr int kActivity = 179;
  return numbers<2>(Activity{Uinfo::getActivityInfo(kActivity)}.value().text());
}

}  // namespace

bool Uinfo::checkBossUnrestInfo(UnrestOr also) {
  const int step = getBossUnrestStep();
  return step == TyrantStep::Vanguard || step == TyrantStep::Master || (also.openShop && step == TyrantStep::Slain);
}
int Uinfo::getBossUnrestStep() { return asInt(bossUnrest()[0]); }
int64_t Uinfo::getBossUnrestStepTime() { return bossUnrest()[1]; }
