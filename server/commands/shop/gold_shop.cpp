// The shop that sells for gold.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "server/purse.h"

namespace {

Json sell(Player& player, int64_t item, int64_t count) {
  const Json offer = ConfigData::find("shop", item, 1);
  if (!offer || count < 1 || count > 999) return refuse("无法购买");
  if (player.data("getPlayerInfo")["ulevel"].whole() < offer["need_user_lv"].whole()) return refuse("主公等级不足");
  const int64_t price = offer["price"].whole() * count;
  if (!payGold(player, price)) return refuse("元宝不足");
  return ok(give(player, fmt::format("{}|{}", item, count)).el(1), price);
}

const Command replies[] = {
    {"buyGoldShopSells", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), 1); }},
    {"buyGoldShopSellsByCount", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
};

}  // namespace
