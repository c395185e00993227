/*
 * Cuts a gain of experience into stages, one for each VIP level touched, that a bar can fill in
 * turn.
 */
#include "game/shop/vip_growth.h"

#include "game/config/config_data.h"

namespace {

int levelAt(int64_t experience) {
  int level = 0;
  while (vipNeed(level + 1) > 0 && vipNeed(level + 1) <= experience) ++level;
  return level;
}

}  // namespace

int64_t vipNeed(int level) { return ConfigData::find("vip", level)["need_exp"].whole(); }

std::vector<VipStage> vipGrowth(int64_t before, int64_t after) {
  constexpr double kPassed = 0.5, kLast = 1;
  const int first = levelAt(before), last = levelAt(after);
  std::vector<VipStage> stages;
  for (int level = first; level <= last; ++level) {
    const int64_t need = vipNeed(level + 1);
    const bool isLast = level == last;
    // With needs of 100 and 300, going from 50 to 200 gives 50 to 100, then 100 to 200 of 300.
    stages.push_back({level, level == first ? before : vipNeed(level), isLast ? after : need, need, isLast ? kLast : kPassed});
  }
  return stages;
}
