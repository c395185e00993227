/*
 * Builds the request that moves a castle and books its reply: element 2 is the gold spent, 3 the
 * new castle id, 4 the prices in orders. The prices stay in the player's record, where prices()
 * reads them back.
 */
#include "game/items/castle_move.h"

#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/towns.h"
#include "game/state/season.h"

namespace {

constexpr const char* kPrices = "move_castle_at_war";      // of his record: {num, list: [{itemid, count}, ..]}

void keepPrices(const Reply& reply) {
  if (const Json prices = reply.el(4)) changing(InfoType::PLAYER).set(kPrices, prices);
  // Only gold is booked from the reply; the orders used show through this fetch.
  refetch(session(), {InfoType::ITEM});
}

}  // namespace

Request CastleMove::request(Way way, Payment payment, std::optional<Spot> to) {
  Request move = to ? Request("moveCastle", way, payment, to->x, to->y) : Request("moveCastle", way, payment);
  return move.once().store(spentOf(GOLD, 2)).store(keepPrices).store(keepCastle(3));
}

OnReply CastleMove::keepCastle(int element) {
  return [element](const Reply& reply) {
    const Json castle = reply.el(element);
    // Record and Uinfo change before the events, whose listeners may read them.
    changing(InfoType::PLAYER).set("castle_id", castle);
    Uinfo::updatePlayerCpt(castle);
    EventCenter::dispatchEvent(EventName::CASTLE_MOVED);
    EventCenter::dispatchEvent(EventName::WORLD_TIP_POS_UPDATE, Json::map());
  };
}

std::map<int, int64_t> CastleMove::prices() {
  const Json told = kept(InfoType::PLAYER)[kPrices];
  std::map<int, int64_t> all;
  // The hook is tested before it is called, as an empty std::function throws.
  if (told["num"].whole() <= 0 || !currentSeason().imperial || !isAttacked() || !isAttacked()()) return all;
  for (const Json& price : told["list"]) all[Item::of(price).id] = price["count"].as<int>();
  return all;
}

std::function<bool()>& CastleMove::isAttacked() {
  static std::function<bool()> tells;
  return tells;
}
