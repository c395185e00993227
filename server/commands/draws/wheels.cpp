// Wheels of eight prizes: iron, the daily ones.
#include <cmath>

#include "game/config/ids.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/commands/draws/draw.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

Json prizesOf(const Player& player, int64_t activity) { return player.world["wheels"][std::to_string(activity)]; }

// ---- iron ----

constexpr int64_t kIron = 103, kCharged = 300;             // so much gold recharged earns a turn
constexpr int64_t kPrice = 100;                            // of a turn, in gold
constexpr const char* kBonus = "ironWheelBonus";           // turns besides the earned ones; below zero once those have been used

int64_t ironSpent(const Player& player) { return doneIn(player, kIron, Deed::Paid, IRON); }

// Iron that is spent earns turns as well, each for so much more than the one before: else the wheel would pay for all that they ask.
constexpr int64_t kMore = 20000;
int64_t ironFor(int64_t turns) { return kMore * turns * (turns + 1) / 2; }
int64_t turnsFor(int64_t iron) { return static_cast<int64_t>((std::sqrt(static_cast<double>(1 + 8 * (iron / kMore))) - 1) / 2); }

int64_t earned(const Player& player) { return turnsFor(ironSpent(player)) + doneIn(player, kIron, Deed::Charged) / kCharged; }
int64_t turnsOf(const Player& player) {                    // who has used more than he has earned, as in an older game, owes none
  return std::max<int64_t>(0, earned(player) + player.world[kBonus].whole());
}
void addTurn(Player& player, int64_t count) { player.world.set(kBonus, turnsOf(player) + count - earned(player)); }

Json ironInfo(const Player& player) {
  const int64_t spent = ironSpent(player);
  return Json::map({{"count", turnsOf(player)}, {"metal", ironFor(turnsFor(spent) + 1) - spent}, {"gold", kPrice}});
}
Json turnForIron(Player& player) {
  if (turnsOf(player) <= 0) return refuse("可用次数为0");
  addTurn(player, -1);
  const Drawn drawn = draw(player, prizesOf(player, kIron)).front();
  return ok(Json::map({{"reward", drawn.place}, {"metal", drawn.gain.el(1)["count"]}}));
}
Json buyTurn(Player& player) {
  if (!payGold(player, kPrice)) return refuse("元宝不足");
  give(player, Json::array({player.data("getBaseRewardCfg")["act103"]}));
  addTurn(player, 1);
  return ok(kPrice, ironInfo(player));
}

// ---- a few turns a day ----

constexpr int64_t kSignIn = 194, kFestival = 607, kCharge = 300;

std::string nameOf(int64_t activity) { return fmt::format("wheel{}", activity); }
int64_t turnsADay(const Player& player, int64_t activity) {
  constexpr int64_t kLevels = 5;                           // of VIP, for one turn more
  if (activity == kFestival) return chargedToday(player) >= kCharge ? 1 : 0;
  return 1 + player.profile().vip() / kLevels;
}
int64_t turnsLeft(const Player& player, int64_t activity) {
  return std::max<int64_t>(0, turnsADay(player, activity) - doneToday(player, nameOf(activity)));
}
Json supplied(const Player& player) {                      // without a count a prize is a supply of that resource
  Json prizes = Json::array();
  for (const Json& prize : prizesOf(player, kSignIn))
    prizes.add(prize.kind() == Json::Kind::Text ? prize : Json(itemText(prize.whole(), supplyOf(player, prize.whole()))));
  return prizes;
}

Json dailyInfo(const Player& player, int64_t activity) {
  return ok(
      Json::map({{"step", 0}, {"left", turnsLeft(player, activity)}, {"maxCount", turnsADay(player, activity)}, {"charge", chargedToday(player)}}));
}
Json dailyTurn(Player& player, int64_t activity) {
  if (turnsLeft(player, activity) == 0) return refuse("今日次数已用完");
  countToday(player, nameOf(activity));
  const Drawn drawn = draw(player, activity == kSignIn ? supplied(player) : prizesOf(player, activity)).front();
  return ok(Json::map({{"id", drawn.place}}), drawn.gain, turnsLeft(player, activity));
}

const Unclaimed turns{kIron, "镔铁转盘", [](const Player& player) { return leftDraws(prizesOf(player, kIron), turnsOf(player)); }};
const Fresh fresh{kIron, {kBonus}};
const RedSpot redSpots[] = {{kIron, [](const Player& player) { return turnsOf(player) > 0; }},
                            {kSignIn, [](const Player& player) { return turnsLeft(player, kSignIn) > 0; }},
                            {kFestival, [](const Player& player) { return turnsLeft(player, kFestival) > 0; }}};
const Command replies[] = {{"getAct103Info", [](Player& player, const Json&) { return ok(ironInfo(player)); }},
                           {"doAct103", [](Player& player, const Json&) { return turnForIron(player); }},
                           {"addAct103Count", [](Player& player, const Json&) { return buyTurn(player); }},
                           {"getAct194Info", [](Player& player, const Json&) { return dailyInfo(player, kSignIn); }},
                           {"getAct194DailyReward", [](Player& player, const Json&) { return dailyTurn(player, kSignIn); }},
                           {"getAct607Info", [](Player& player, const Json&) { return dailyInfo(player, kFestival); }},
                           {"getAct607DailyReward", [](Player& player, const Json&) { return dailyTurn(player, kFestival); }}};

}  // namespace
}  // namespace server
