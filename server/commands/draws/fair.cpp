// Fairs: six goods that a player can change for others, and that cost less with each that he buys.
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kHero = 111, kTreasures = 196;           // the activities
constexpr int kGoods = 6;
constexpr int64_t kFree = 4, kRest = 4 * 3600;             // renewals, and the time until one more is free
constexpr int64_t kMostBought = 10, kMostPaid = 50;        // in a day: treasures, and renewals for gold
constexpr const char *kFairs = "fairsNow", *kHired = "fairHeroHired";
constexpr int64_t kToken = 18003;                          // seven of them bring the hero

// These two name counters of the day, one for purchases and one for renewals paid in gold, apart
// for each activity.
std::string bought(int64_t activity) { return fmt::format("fair{}", activity); }
std::string paid(int64_t activity) { return fmt::format("fair{}renewed", activity); }
// The entries of a plan are a reward text and its full price; the place of an entry, counted from
// 1, is the id that clients send back.
Json planOf(const Player& player, int64_t activity) { return player.world["fairs"][std::to_string(activity)]; }

// Its goods in their order, by their numbers in the plan, those that he has bought, and his free renewals. Whoever has had the hero at an earlier
// fair is offered no tokens of him.
Json fairOf(const Player& player, int64_t activity) {
  // Until something is bought or renewed nothing is kept, and the fair is built from the plan at
  // each look. Once a fair is kept its own goods count, so hiring the hero does not take the
  // tokens out of it.
  Json fair = player.world[kFairs][std::to_string(activity)], goods = Json::array();
  int64_t id = 0;
  for (const Json& each : planOf(player, activity))
    if (++id; numbers(each.el(1).text(), '|')[0] != kToken || !player.world[kHired].flag()) goods.add(id);
  if (!fair) fair = Json::map({{"goods", goods}, {"bought", Json::array()}, {"free", kFree}});
  // Makes up for all the time since the last look. With 1 free renewal, next at noon and the time
  // now nine in the evening, it grants those of noon, four and eight, and stops at 4. This is
  // worked out on a copy, which lasts only if the caller keeps it.
  while (fair["free"].whole() < kFree && fair["next"].whole() <= player.now()) {
    fair.set("free", fair["free"].whole() + 1);
    fair.set("next", fair["next"].whole() + kRest);
  }
  return fair;
}
void keep(Player& player, int64_t activity, const Json& fair) { player.set(kFairs, std::to_string(activity), fair); }

int64_t priceOf(const Player& player, int64_t activity, int64_t fullPrice) {
  constexpr int64_t kLess = 10, kLeast = 50;               // percent: less with each purchase of the day
  // After three purchases a price of 200 is 200 * 70 / 100 = 140; from the fifth on it stays at
  // half. Fractions are dropped. The count is that of the day, so a renewal does not bring the
  // full price back.
  return fullPrice * std::max(kLeast, 100 - kLess * doneToday(player, bought(activity))) / 100;
}
Json goodsOf(const Player& player, int64_t activity) {
  const Json fair = fairOf(player, activity);
  Json all = Json::array();
  // The order may hold more goods than are shown; the first six are on offer, and the rest come up
  // when a renewal shuffles them forward.
  for (int place = 1; place <= kGoods; ++place) {
    const int64_t id = fair["goods"].el(place).whole();
    const Json goods = planOf(player, activity).el(static_cast<int>(id));
    const int64_t fullPrice = goods.el(2).whole();
    all.add(Json::map({{"atype", id},
                       {"avalue", fmt::format("{}|{}|{}|{}", goods.el(1).text(), priceOf(player, activity, fullPrice),
                                              rows::has(fair["bought"], id) ? 1 : 0, fullPrice)}}));
  }
  return all;
}

int64_t treasureOf(const Json& plan) {                     // the one that it praises is the one that it sells
  for (const Json& goods : plan)
    if (const auto [item, id] = numbers<2>(goods.el(1).text(), '|'); item == TREASURE) return id;
  return 0;
}

Json info(const Player& player, int64_t activity) {
  const Json fair = fairOf(player, activity);
  // With all renewals free no time is running, and the client gets 0.
  const int64_t next = fair["free"].whole() < kFree ? fair["next"].whole() : 0;
  return Json::map({{"data", goodsOf(player, activity)},
                    {"refresh", Json::map({{"avalue", fmt::format("{}|{}", fair["free"].whole(), next)}})},
                    {"gold_refresh_count", doneToday(player, paid(activity))},
                    {"get_hero", player.world[kHired].whole()},
                    {"refine_count", doneToday(player, bought(activity))},
                    {"refine_count_upper_bound", kMostBought},
                    {"highlight_reward", treasureOf(planOf(player, activity))}});
}

Json buy(Player& player, int64_t activity, int64_t id) {
  if (!activityOf(player, activity)) return refuse("活动已结束");
  Json fair = fairOf(player, activity), goods = fair["bought"];
  const Json plan = planOf(player, activity).el(static_cast<int>(id));
  // The id comes from the client, so it must be among the six on offer, not merely in the plan,
  // and not yet bought since the last renewal.
  if (!rows::find(goodsOf(player, activity), "atype", id) || rows::has(goods, id)) return refuse("该物品已售完");
  // The limit holds for the treasures; the fair of the hero has none here.
  if (activity == kTreasures && doneToday(player, bought(activity)) >= kMostBought) return refuse("今日购买次数已用完");
  // Taken before countToday(), so that a purchase does not lower its own price: the first of the
  // day costs the full one.
  const int64_t price = priceOf(player, activity, plan.el(2).whole());
  if (!payGold(player, price)) return refuse("元宝不足");
  countToday(player, bought(activity));
  goods.add(id);
  fair.set("bought", goods);
  keep(player, activity, fair);
  const Json gain = give(player, plan.el(1));
  // info() reads the kept fair and the counters again, so it has to come after keep() and
  // countToday().
  return ok(gain, info(player, activity), price);
}

Json renew(Player& player, int64_t activity) {
  if (!activityOf(player, activity)) return refuse("活动已结束");
  constexpr int64_t kDearest = 100, kFirst = 10, kMore = 2;
  Json fair = fairOf(player, activity);
  const int64_t free = fair["free"].whole(), before = doneToday(player, paid(activity));
  // Free renewals are used up first. After that the price is 10, then 12, and so on, until with 45
  // paid ones before it reaches 10 + 2 * 45 = 100 and stays there.
  const int64_t price = free > 0 ? 0 : std::min(kDearest, kFirst + kMore * before);
  // Applies when no free one is left, so a player at the limit can still renew once time has
  // brought him another.
  if (free == 0 && before >= kMostPaid) return refuse("元宝刷新次数已达上限");
  if (!payGold(player, price)) return refuse("元宝不足");
  // The wait starts when the first of the full four is used. Later ones must not touch it, or each
  // renewal would push back the one that is already due.
  if (free == kFree) fair.set("next", player.now() + kRest);
  if (free > 0)
    fair.set("free", free - 1);
  else
    countToday(player, paid(activity));
  // All goods of the fair are shuffled, also those not on show, so the six on offer may change.
  // The list of bought goods is emptied with it, and the same goods can be bought again.
  std::vector<int64_t> goods;
  for (const Json& id : fair["goods"]) goods.push_back(id.whole());
  shuffle(goods);
  Json order = Json::array();
  for (const int64_t id : goods) order.add(id);
  fair.set("goods", order);
  fair.set("bought", Json::array());
  keep(player, activity, fair);
  return ok(info(player, activity), price);
}

Json hire(Player& player) {
  // This mark is not among the paths in fresh below, which name the fairs alone; fairOf() needs it
  // at later fairs.
  if (player.world[kHired].flag()) return refuse("武将已招募");
  if (!activityOf(player, kHero)) return refuse("活动已结束");
  const std::string price = fmt::format("{}|7", kToken);
  if (!pay(player, price)) return tooPoor(player, price);
  player.world.set(kHired, 1);
  return ok(give(player, "200|2000013"));
}

// Names what belongs to one run of each activity: the order of the goods, what was bought and the
// free renewals.
const Fresh fresh[] = {{kHero, {"fairsNow/111"}}, {kTreasures, {"fairsNow/196"}}};
const Ending tokens{kHero, [](Player& player, const Json&) {               // as its page says, they are gone then
                      pay(player, itemText(kToken, held(player, kToken)));
                    }};
const Command replies[] = {{"getAct111Info", [](Player& player, const Json&) { return ok(info(player, kHero)); }},
                           {"buyActItem", [](Player& player, const Json& arguments) { return buy(player, kHero, arguments.el(1).whole()); }},
                           {"refreshItems", [](Player& player, const Json&) { return renew(player, kHero); }},
                           {"getActHero", [](Player& player, const Json&) { return hire(player); }},
                           {"getAct196Info", [](Player& player, const Json&) { return ok(info(player, kTreasures)); }},
                           {"buyAct196Item", [](Player& player, const Json& arguments) { return buy(player, kTreasures, arguments.el(1).whole()); }},
                           {"refreshAct196Items", [](Player& player, const Json&) { return renew(player, kTreasures); }}};

}  // namespace
}  // namespace server
