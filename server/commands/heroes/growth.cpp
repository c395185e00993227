// What makes heroes better: gifts for the generals of the states.
#include "game/core/rows.h"
#include "game/heroes/loyalty.h"
#include "game/player/hero.h"
#include "server/commands/heroes/heroes.h"
#include "server/purse.h"

namespace {

Json heroOf(const Player& player, const Json& id) { return rows::find(player.world["heroes"], "h_id", id.whole()); }

constexpr const char* kGift = "10|50";

Json giveGift(Player& player, Json hero) {
  const int64_t loyalty = hero["loyalty"].whole();
  if (!Hero{hero}.ofState() || loyalty >= kLoyal) return refuse("无法赠送");
  if (!pay(player, kGift)) return refuse("元宝不足");
  hero.set("loyalty", std::min<int64_t>(kLoyal, loyalty + 10));
  keepHero(player, hero);
  return ok(kGift, hero["loyalty"]);
}

const Command replies[] = {
    {"getStateHeroLoyGift", [](Player&, const Json&) { return ok(kGift); }},
    {"addStateHeroLoyalty", [](Player& player, const Json& arguments) { return giveGift(player, heroOf(player, arguments.el(1))); }},
};

}  // namespace
