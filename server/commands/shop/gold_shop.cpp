// The shop that sells for gold, on two shelves; some goods are cheaper for a time.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "server/purse.h"

namespace server {
namespace {

// Lists the gold shop on two shelves, one for military goods and one for the rest, and sells from
// it. The list and the sale both take their price from priceOf() and their level limit from
// isOpen(), so a player is charged what he was shown. The discounts are percentages kept by item
// number in the player's world.
int64_t discountOf(const Player& player, int64_t item) { return player.world["discounts"][std::to_string(item)].whole(); }
int64_t priceOf(const Player& player, const Json& offer) {
  // Whole numbers, rounded down: 55 gold with 10 percent off is 55 * 90 / 100 = 49.
  return offer["price"].whole() * (100 - discountOf(player, offer["itemid"].whole())) / 100;
}
bool isOpen(const Player& player, const Json& offer) { return player.profile().level() >= offer["need_user_lv"].whole(); }

Json shelf(const Player& player, bool isMilitary) {
  constexpr int64_t kGoods = 1, kMarches = 11000, kLast = 11016, kWar = 11021;
  Json all = Json::array();
  for (const Json& offer : ConfigData::rows("shop")) {
    const int64_t item = offer["itemid"].whole();
    // Military are the items 11001 to 11016 and 11021; 11000 itself belongs to the other shelf.
    const bool serves = (item > kMarches && item <= kLast) || item == kWar;
    if (offer["count"].whole() != 1 || serves != isMilitary || item < kMarches || !isOpen(player, offer)) continue;
    if (ConfigData::row("item", item)["item_type"].whole() != kGoods) continue;
    all.add(Json::map({{"itemid", item}, {"count", 1}, {"price", priceOf(player, offer)}, {"discount", discountOf(player, item)}}));
  }
  return all;
}

Json sell(Player& player, int64_t item, int64_t count) {
  const Json offer = ConfigData::find("shop", item, 1);
  if (!offer || count < 1 || count > 999) return refuse("无法购买");
  if (!isOpen(player, offer)) return refuse("主公等级不足");
  // Rounded for one piece first, then multiplied: three of the 49 above cost 147, not the 148 that
  // rounding the sum would give.
  const int64_t price = priceOf(player, offer) * count;
  if (!payGold(player, price)) return refuse("元宝不足");
  return ok(give(player, itemText(item, count)).el(1), price);
}

const Command replies[] = {
    {"getGoldShopSells",
     [](Player& player, const Json& arguments) {
       constexpr int64_t kMilitary = 2;
       return ok(shelf(player, arguments.el(1).whole() == kMilitary));
     }},
    {"buyGoldShopSells", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), 1); }},
    {"buyGoldShopSellsByCount", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
};

}  // namespace
}  // namespace server
