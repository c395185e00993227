#include "game/state/offices.h"

#include "game/config/names.h"
#include "game/items/gain.h"
#include "game/items/spend.h"

int64_t appointPrice(const Json& candidates, const Json& chosen, int office) {
  const auto leaves = [&](const Json& row) {               // the high offices have one place each; of generals nobody goes
    const int now = Profile{row}.post();
    return (Profile{row}.uid() == Profile{chosen}.uid() && now != Post::None) || (now == office && office != Post::General);
  };
  return kOfficialsPrice * std::ranges::count_if(candidates, [&](const Json& row) { return !row["is_freefire"].flag() && leaves(row); });
}

int64_t voteWeight(const Json& lord) { return Profile{lord}.office() + 1 + Profile{lord}.vip() + lord["uvote"].whole(); }

Items rankPrice(const Json& rank, int64_t lessPrestige, int64_t lessGoods) {
  constexpr int64_t kWhole = 10000;
  Items all;
  if (const int64_t prestige = rank["need_point"].whole() * (kWhole - lessPrestige) / kWhole) all.push_back({PRESTIGE, prestige});
  for (Item item : getRewardTable(rank["need_item"])) {
    if (item.id != SILVER) item.count = item.count * (kWhole - lessGoods) / kWhole;
    all.push_back(item);
  }
  return all;
}

void dismiss(Scope& scope, const Profile& official, Fn then) {
  const int office = official.post();
  const bool isFree = official.row["is_freefire"].flag();
  const std::initializer_list<Json> who = {official.name(), chief_name(office)};
  const Deal deal{.cost = isFree ? Items() : gold(kOfficialsPrice),
                  .question = {.text = runs(isFree ? "确定要罢免{1}的{2}职位?" : "花费100元宝罢免{1}的{2}职位?", {}, who), .yes = "确认"}};
  const Runs done = runs("已罢免{1}的{2}职位", {}, who);
  spend(scope, deal, Request("fireGoodBoy", official.uid(), office).store(spentOf(GOLD, 2)), [done, then](const Reply&) {
    tell(Tell::Window, done);
    then();
  });
}
