#pragma once
#include <cstdint>
#include <vector>

// How VIP experience fills the bar, one level after the other.
struct VipStage {
  int level = 0;
  int64_t from = 0, to = 0, need = 0;                      // all counted from level 0; need is 0 at the last level
  double seconds = 0;
  bool operator==(const VipStage&) const = default;
};
std::vector<VipStage> vipGrowth(int64_t before, int64_t after);

int64_t vipNeed(int level);                                // experience; 0 for a level that doesn't exist, as for the first
