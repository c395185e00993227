// The shop of tokens.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/player/lady.h"
#include "server/commands/ladies/ladies.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kShop = "getFemaleShopInfo";
constexpr int64_t kRenewal = 50;                           // gold, and as much more each time

// Stored in the very form in which it is sent: a leading 1, the goods, the renewals so far, the
// price of the next one and the time when it all ends. Others read it by position. After two
// renewals the next costs 3 * 50 = 150.
void keep(Player& player, const Json& goods, int64_t renewals, int64_t until) {
  player.world.set(kShop, Json::array({1, goods, renewals, (renewals + 1) * kRenewal, until}));
}

// Nine ladies' tokens, the better the dearer; every third for another thing than gold. Who is fully grown at his court needs none.
Json newGoods(const Player& player) {
  // Chosen among ladies of quality 3 and up, whether he has them or not, as long as one he has can
  // still use tokens. If fewer than nine are left, the shop is shorter.
  constexpr int64_t kGoods = 9, kThird = 3, kFlute = 4002;
  std::vector<Json> ladies;
  for (const Json& lady : ConfigData::rows("female_hero")) {
    const Lady own{ladyRecord(player, lady["fhid"].whole())};
    if (lady["fh_qua"].whole() >= 3 && (!own || own.tokensNeeded() > 0)) ladies.push_back(lady);
  }
  shuffle(ladies);
  Json goods = Json::array();
  for (int64_t grid = 1; grid <= std::min<int64_t>(kGoods, std::ssize(ladies)); ++grid) {
    const Json& lady = ladies[static_cast<size_t>(grid - 1)];
    const int64_t quality = lady["fh_qua"].whole();
    // Places 3, 6 and 9 cost flutes, one for each token.
    const bool isGold = grid % kThird != 0;
    // "chiprate" is the price of a single token. Quality 3 comes as 5 tokens at 40 gold, 200 in
    // all; quality 5 as 3 tokens at 120, which makes 360.
    goods.add(Json::map({{"grid", grid},
                         {"itemid_goods", lady["fh_itemid"]},
                         {"count", 8 - quality},
                         {"itemid_coin", isGold ? int64_t{GOLD} : kFlute},
                         {"chiprate", isGold ? 40 * (quality - 2) : 1}}));
  }
  return goods;
}

constexpr int kOutdated = 1002;                            // he has still seen others

bool isOver(const Player& player) { return player.world[kShop].el(5).whole() <= player.now(); }
Json shopOf(Player& player) {                              // each day it has others
  // A new day also sets the renewals back to 0, and with them the price to 50.
  if (isOver(player)) keep(player, newGoods(player), 0, nextHour(player.now(), 0));
  return player.world[kShop];
}

// Sells a whole lot at once, each only once.
Json exchange(Player& player, int64_t grid) {
  constexpr int kSold = 1;
  // The place he chose may hold something else by now, so nothing is sold: he gets the new goods
  // to look at instead.
  if (isOver(player)) return ok(kOutdated, shopOf(player).el(2));
  const Json shop = shopOf(player);
  Json goods = shop.el(2), row = rows::find(goods, "grid", grid);
  if (!row || row["status"].whole() == kSold) return refuse("该物品已兑换");
  const std::string price = itemText(row["itemid_coin"].whole(), row["count"].whole() * row["chiprate"].whole());
  if (!pay(player, price)) return tooPoor(player, price);
  give(player, itemText(row["itemid_goods"].whole(), row["count"].whole()));
  row.set("status", kSold);
  // The goods are a copy in hand, so the sold row is put back and the whole shop stored again,
  // with renewals and end unchanged.
  rows::put(goods, "grid", row);
  keep(player, goods, shop.el(3).whole(), shop.el(5).whole());
  return ok();
}

// The new goods are drawn before the payment, so that gold isn't taken when there is nothing to
// show. Lots already sold are replaced as well.
Json renew(Player& player) {
  if (isOver(player)) return ok(kOutdated, shopOf(player).el(3), shopOf(player).el(4));
  const Json shop = shopOf(player), goods = newGoods(player);
  if (goods.size() == 0) return refuse("当前没有符合兑换条件的女将碎片");
  if (!payGold(player, shop.el(4).whole())) return refuse("元宝不足");
  // The end stays the same: a renewal doesn't prolong the day, it only makes the next one dearer.
  keep(player, goods, shop.el(3).whole() + 1, shop.el(5).whole());
  return ok(player.data(kShop));
}

const Command replies[] = {
    {kShop, [](Player& player, const Json&) { return shopOf(player); }},
    {"doFemaleShopSwap", [](Player& player, const Json& arguments) { return exchange(player, arguments.el(1).whole()); }},
    {"refreshFemaleShop", [](Player& player, const Json&) { return renew(player); }},
};

}  // namespace
}  // namespace server
