// The bandits' invasion: tokens of those whom the player has beaten, points for the waves that his castle has withstood, and what both buy.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/world/land.h"
#include "server/commands/unrest/unrest.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kToken = 43;

// Counts are kept apart for each row, under keys such as "bought7".
int64_t bought(const Player& player, int64_t row) { return deed(player, Unrest::Bandits, fmt::format("bought{}", row)).whole(); }
// With need_gold 100 he pays 100, 150, then 200. The half is rounded down, so 5 gives 5, 7, 9.
int64_t goldPrice(const Player& player, const Json& row) {   // half as much more each time
  const int64_t first = row["need_gold"].whole();
  return first + first / 2 * bought(player, row["id"].whole());
}

Json invasion(Player& player, const Json&) {
  const Unrest bandits = unrestNow(player, Unrest::Bandits);
  if (!bandits.row) return refuse("活动尚未开启");
  Json shelves = Json::array();
  for (Json row : player.world["banditShops"]) {
    // goldPrice works from the listed first price, so it must see the row before need_gold is
    // overwritten. The client then shows what the next purchase costs.
    row.set("need_gold", goldPrice(player, row));
    row.set("buy_count", bought(player, row["id"].whole()));
    shelves.add(row);
  }
  // Armies are numbered from 1 for the client, the turbans being the first.
  return ok(Json::map({{"atker", bandits.army() - LandType::TURBANS + 1},
                       {"status", Json::array({bandits.step(), bandits.until()})},
                       {"point", player.world["banditPoints"].whole()},
                       {"token", held(player, kToken)},
                       {"cfg_shop", shelves}}));
}

struct Price {
  int64_t tokens = 0, points = 0, gold = 0;
};
bool take(Player& player, const Price& price) {
  const int64_t points = player.world["banditPoints"].whole();
  // Points are compared before pay is called and deducted only after it succeeds, so a refused
  // payment costs no points.
  if (points < price.points || !pay(player, fmt::format("{}|{},{}|{}", kToken, price.tokens, static_cast<int>(GOLD), price.gold))) return false;
  player.world.set("banditPoints", points - price.points);
  return true;
}

Json sell(Player& player, const Json& arguments) {         // shop, row, one, and 1 for its own currency, 2 for gold
  constexpr int kScoreShop = 1, kForGold = 2;
  const int64_t shop = arguments.el(1).whole(), id = arguments.el(2).whole();
  const Json row = rows::find(player.world["banditShops"], "id", id);
  // The shop picks the currency, so it must be the row's own. Otherwise a row priced in tokens
  // could be charged by its need_point.
  if (!row || row["type"].whole() != shop || !unrestNow(player, Unrest::Bandits).row) return refuse("无法购买");
  // A limit of 0 means none; with 5, the sixth purchase is refused.
  if (row["count_limit"].whole() > 0 && bought(player, id) >= row["count_limit"].whole()) return refuse("已达购买上限");
  const bool forGold = arguments.el(4).whole() == kForGold;
  // Gold price 0 marks a row that is not for gold, and must be caught here or it would cost
  // nothing.
  if (forGold && row["need_gold"].whole() == 0) return refuse("当前无法用元宝购买");
  // One currency is set and the others stay 0, so take and the reply can handle all three alike.
  const Price price = forGold              ? Price{.gold = goldPrice(player, row)}
                      : shop == kScoreShop ? Price{.points = row["need_point"].whole()}
                                           : Price{.tokens = row["need_token"].whole()};
  if (!take(player, price)) return refuse(forGold ? "元宝不足" : "数量不足");
  const Json gained = give(player, Json::array({row}));
  // The price was fixed before this count rises, so the reply names the next one: after a first
  // purchase at 100 it carries 150 and a count of 1.
  keepDeed(player, Unrest::Bandits, fmt::format("bought{}", id), bought(player, id) + 1);
  constexpr int kHelps[] = {44, 45, 47, 48};
  if (std::ranges::count(kHelps, row["itemid"].whole())) player.push(EventName::ACT139_ITEM_PUSH);
  return ok(gained.el(1), price.tokens, price.points, price.gold, goldPrice(player, row), bought(player, id));
}

const Command replies[] = {{"getAct139Info", invasion}, {"buyAct139ShopSells", sell}};

}  // namespace
}  // namespace server
