/*
 * Works out prices and the weight of a vote from the rows and numbers it is given, and keeps no
 * state.
 */
#include "game/state/offices.h"

#include "game/config/ids.h"

int64_t appointPrice(const Json& candidates, const Json& chosen, int office) {
  const auto leaves = [&](const Json& row) {               // the high offices have one place each; of generals nobody goes
    const int now = Profile{row}.post();
    // Making the strategist chancellor empties two offices, his own and the sitting chancellor's:
    // 200 gold, or less if either is free to go.
    return (Profile{row}.uid() == Profile{chosen}.uid() && now != Post::None) || (now == office && office != Post::General);
  };
  return kOfficialsPrice * std::ranges::count_if(candidates, [&](const Json& row) { return !row["is_freefire"].flag() && leaves(row); });
}

int64_t voteWeight(const Json& lord) { return Profile{lord}.office() + 1 + Profile{lord}.vip() + lord["uvote"].whole(); }

Items rankPrice(const Json& rank, int64_t lessPrestige, int64_t lessGoods) {
  constexpr int64_t kWhole = 10000;
  Items all;
  if (const int64_t prestige = rank["need_point"].whole() * (kWhole - lessPrestige) / kWhole) all.push_back({PRESTIGE, prestige});
  // Only silver escapes the reduction; with lessGoods 2500, 10 of another item become 7, rounded
  // down.
  for (Item item : getRewardTable(rank["need_item"])) {
    if (item.id != SILVER) item.count = item.count * (kWhole - lessGoods) / kWhole;
    all.push_back(item);
  }
  return all;
}

int64_t challengePrice(int64_t free, int64_t used) {       // each is twice as dear as the one before
  constexpr int64_t kFirst = 100, kMostDoublings = 40;
  // With 3 free and 5 used this is 100 << 2 = 400; the cap keeps the shift inside 64 bits.
  return used < free ? 0 : kFirst << std::min(used - free, kMostDoublings);
}
