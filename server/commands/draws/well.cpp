// The wishing well: three wishes a day, each dearer than the one before, and none that brings no profit.
#include "game/core/dice.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kWish = "wish";

struct Wish {
  int64_t price;
  int least, most;
};
// Even the least win is above the price: the first wish costs 88 and brings at least 100.
constexpr Wish kWishes[] = {{88, 100, 288}, {288, 320, 880}, {888, 960, 2880}};

// Null once all three are made. The result points into the constant table, so it stays good after
// the count has moved on.
const Wish* next(const Player& player) {
  const int64_t made = doneToday(player, kWish);
  return made < std::ssize(kWishes) ? &kWishes[made] : nullptr;
}

Json info(const Player& player) {
  const Wish* wish = next(player);
  return wish ? ok(doneToday(player, kWish), wish->price, Json::map({{"lower_bound", wish->least}, {"upper_bound", wish->most}})) : ok();
}
Json make(Player& player) {
  const Wish* wish = next(player);
  if (!wish) return refuse("已没有许愿机会");
  // Paying comes before counting, so a wish that he can't afford isn't used up.
  if (!payGold(player, wish->price)) return refuse("元宝不足");
  countToday(player, kWish);
  const int won = roll(wish->least, wish->most);
  give(player, fmt::format("10|{}", won));
  return ok(won);
}

const Command replies[] = {{"getAct187Info", [](Player& player, const Json&) { return info(player); }},
                           {"doAct187", [](Player& player, const Json&) { return make(player); }}};

}  // namespace
}  // namespace server
