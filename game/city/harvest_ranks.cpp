#include "game/city/harvest_ranks.h"

#include <algorithm>

#include "game/core/rows.h"
#include "game/player/building.h"

HarvestRanks::HarvestRanks(const Json& given) {
  Json sorted = given;
  rows::sort(sorted, {{Building::kLevel, Down}, {Building::kPos, Up}});
  for (const Json& row : sorted) {
    const Building field{row};
    if (field.level() > 0 && row["is_unlock"].whole() == 1) ranked[field.type()].push_back(field.pos());
  }
}

void HarvestRanks::put(int pos, int type) {
  if (std::ranges::count(ranked[type], pos)) return;
  remove(pos);
  ranked[type].push_back(pos);
}
void HarvestRanks::remove(int pos) {
  for (auto& [type, positions] : ranked) std::erase(positions, pos);
}

HARVEST_TYPE::Id HarvestRanks::kindOf(int pos, int type, int levies) const {
  constexpr int kMost = 12;
  const auto found = ranked.find(type);
  const std::vector<int> none, &all = found == ranked.end() ? none : found->second;
  const int fields = static_cast<int>(all.size()), rank = static_cast<int>(std::ranges::find(all, pos) - all.begin()) + 1;
  if (levies <= 0) return HARVEST_TYPE::NONE;
  if (levies >= kMost || levies >= 2 * fields) return HARVEST_TYPE::GOLD;
  if (rank > fields) return HARVEST_TYPE::NONE;
  if (levies <= fields) return rank <= levies ? HARVEST_TYPE::GREEN : HARVEST_TYPE::NONE;
  return rank <= levies - fields ? HARVEST_TYPE::GOLD : HARVEST_TYPE::GREEN;
}
