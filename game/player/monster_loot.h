#pragma once
#include <optional>
#include <vector>

namespace Uinfo {
struct Loot {
  int item = 0;
  std::optional<bool> isCertain{};                         // nothing: the server has not told
};
std::vector<Loot> getMonstLoot(int landType, int level);   // what the monsters of such a land leave behind
}  // namespace Uinfo
