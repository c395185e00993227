// What costs no gold: goods for points of friendship, and gifts for a code.
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/purse.h"

namespace server {
namespace {

// Sells goods for friendship points, which are held as an ordinary item, and hands out gifts for
// codes. Goods and codes lie in the player's own world, so purchase counts and used codes are kept
// for each player apart. Both ways check everything first, then record the purchase or the code,
// and give the goods last.
constexpr int64_t kPoints = 40;

// A limit of 0 means there is none, so such a good never sells out.
bool isSoldOut(const Json& good) { return good["limit_count"].whole() > 0 && good["buy_count"].whole() >= good["limit_count"].whole(); }

Json shelf(const Player& player) {
  Json all = Json::array();
  for (const Json& good : Json(player.world["pointShop"]))
    if (!isSoldOut(good)) all.add(good);
  return all;
}

Json sell(Player& player, int64_t id, int64_t count) {
  const Json good = rows::find(player.world["pointShop"], "id", id);
  // The count as it will be after this purchase: with 3 bought, a limit of 5 and 3 more wanted it
  // is 6, and the whole order is refused rather than cut to 2.
  const int64_t bought = good["buy_count"].whole() + count, limit = good["limit_count"].whole();
  if (!good || count < 1 || count > 999 || (limit > 0 && bought > limit)) return refuse("无法购买");
  if (player.profile().level() < good["need_ulv"].whole()) return refuse("主公等级不足");
  // The last step that can refuse. It stands behind the other checks so that no points are taken
  // for an order that fails.
  if (!pay(player, itemText(kPoints, good["need_point"].whole() * count))) return refuse("积分不足");
  player.change("pointShop", "id", id, [&](Json& now) { now.set("buy_count", bought); });
  return ok(give(player, itemText(good["itemid"].whole(), good["count"].whole() * count)), held(player, kPoints));
}

Json redeem(Player& player, const std::string& code) {
  const Json gift = player.world["giftCodes"][code];
  if (!gift) return refuse("兑换码无效");
  if (player.world["usedCodes"][code]) return refuse("兑换码已使用");
  player.set("usedCodes", code, 1);
  return ok(give(player, gift));
}

const Command replies[] = {
    {"getExtItemsInfo",
     [](Player& player, const Json&) { return ok(Json::array({Json::map({{"item", ExtItems::SCORE}, {"count", held(player, kPoints)}})})); }},
    {"getPointShopInfo", [](Player& player, const Json&) { return ok(shelf(player), held(player, kPoints)); }},
    {"buyPointShopItemByCount", [](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getCdkeyGift", [](Player& player, const Json& arguments) { return redeem(player, arguments.el(1).text()); }},
};

}  // namespace
}  // namespace server
