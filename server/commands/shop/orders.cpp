// Orders of gold for real money: each is kept under its number. Nobody can pay here, so nothing follows.
#include "server/player.h"

namespace {

const Command order{"getTradeCode", [](Player& player, const Json& arguments) {
                      Json orders = player.world["orders"];
                      orders.add(Json::map({{"gold", arguments.el(2).whole() / 10}, {"kind", arguments.el(4)}, {"for", arguments.el(5)}}));
                      player.world.set("orders", orders);
                      return ok(orders.size());
                    }};

}  // namespace
