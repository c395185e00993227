// Orders of gold and packs for real money: each is kept under its number. Nobody can pay here, so nothing follows.
#include "server/player.h"

namespace server {
namespace {

Json keep(Player& player, const Json& gold, const Json& kind, const Json& wish) {
  Json orders = player.world["orders"];
  orders.add(Json::map({{"gold", gold.whole() / 10}, {"kind", kind}, {"for", wish}}));
  player.world.set("orders", orders);
  return ok(orders.size());
}

const Command replies[] = {
    {"getTradeCode", [](Player& player, const Json& arguments) { return keep(player, arguments.el(2), arguments.el(4), arguments.el(5)); }},
    {"getAct1004TradeCode", [](Player& player, const Json& arguments) { return keep(player, arguments.el(2), arguments.el(4), {}); }}};

}  // namespace
}  // namespace server
