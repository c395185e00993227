// The secret store of the capital: goods for points of the war over it.
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kPoints = "warPoints";

Json exchange(Player& player, const Json& arguments) {
  const Json offer = rows::find(player.world["capitalStore"], "id", arguments.el(1).whole());
  const int64_t count = arguments.el(2).whole(), price = times(offer["score"].whole(), count), points = player.world[kPoints].whole();
  if (!offer || count < 1 || count > 999) return refuse("无法兑换");
  if (points < price) return refuse("血战积分不足");
  player.world.set(kPoints, points - price);
  const std::string bought = itemText(offer["itemid"].whole(), count);
  give(player, bought);
  return ok(bought);
}

const Command replies[] = {
    {"getCenterShopInfo", [](Player& player, const Json&) { return ok(player.world[kPoints].whole(), player.world["capitalStore"]); }},
    {"exchangeCenterItem", exchange}};

}  // namespace
}  // namespace server
