/*
 * Keeps the last reply to each of a few questions, with a mark whether it may still be used.
 * safeGet() answers from a clean entry at once and otherwise asks, stores and passes the reply on.
 * setDirty() only takes the mark away, so get() still gives the old reply, while clearData() drops
 * it.
 */
#include "game/player/local_cache.h"

#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"

namespace {

struct Entry {
  Reply reply{};
  bool clean = false;
};
struct State {
  Scope& session;
  std::map<Cache::Id, Entry> entries{};
};
SessionState<State> my;

// Each id needs its question here; one without a case ends in the exception.
Request question(Cache::Id id) {
  switch (id) {
    case Cache::FREE_UNLOCK_BUILDING_TEAM: return Request("getBuildingTeamFreeInfo");
    case Cache::VIP_SHOP_INFO: return Request("getVipShopInfo");
    case Cache::VIP_GIFT_BUY_INFO: return Request("getVipGiftBuyInfo");
    case Cache::GOLD_SHOP_SELLS_MILITARY: return Request("getGoldShopSells", 2);
    case Cache::GOLD_SHOP_SELLS_OTHER: return Request("getGoldShopSells", 3);
    case Cache::MAP_COLLECT: return Request("getUserMapRes").wait(Wait::Quiet);
    case Cache::GOLD_SHOP_SELLS_SKIN: return Request("getHeroSkinShopInfo", 5);
  }
  throw std::logic_error(fmt::format("there is no answer {} to keep", static_cast<int>(id)));
}

// The city wants to know at once whether a second builder can be had for free.
const Loads create{Loads::MODULES, [] {
                     LocalCache::safeGet(my->session, Cache::FREE_UNLOCK_BUILDING_TEAM, [](const Reply&) {});
                     my->session.on(EventName::PROCESS_ACTIVE, [](const Json& event) {
                       if (event["realActive"].flag()) return;
                       for (auto& [id, entry] : my->entries) entry.clean = false;            // nobody has told of changes meanwhile
                     });
                     my->session.on(EventName::UPDATE_FREE_UNLOCK_BUILDING_TEAM, [](const Json& offer) {
                       // Given the form of a reply, status first, so that readers find the offer
                       // in el(2) as after a request.
                       LocalCache::setData(Cache::FREE_UNLOCK_BUILDING_TEAM, Json::array({1, decoded(offer)}));
                     });
                   }};

}  // namespace

void LocalCache::safeGet(Scope& scope, Cache::Id id, OnReply then) {
  // Works on a copy: the callback may set or clear this very entry while it reads the reply.
  if (const Entry entry = my->entries[id]; entry.clean) return then(entry.reply);
  const auto take = [id, then = std::move(then)](const Reply& reply) {
    setData(id, reply);
    // Has to follow setData(), which marks the entry clean.
    if (id == Cache::GOLD_SHOP_SELLS_SKIN) setDirty(id);   // its stock changes by itself
    then(reply);
  };
  // A refusal goes through take as well, so it is kept like any reply and the caller hears of it.
  ask(scope, question(id).refused(take), take);
}

Reply LocalCache::get(Cache::Id id) { return my->entries[id].reply; }
void LocalCache::setDirty(Cache::Id id) { my->entries[id].clean = false; }
void LocalCache::setData(Cache::Id id, Reply reply) { my->entries[id] = {std::move(reply), true}; }
void LocalCache::clearData(Cache::Id id) { my->entries.erase(id); }
