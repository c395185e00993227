// What makes heroes better: pills, and gifts for the generals of the states.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/hero_level.h"
#include "game/heroes/loyalty.h"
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

std::optional<Json> feed(Player& player, int64_t item, int64_t count, int64_t id) {
  const auto pill = std::ranges::find(kPills, item, &Pill::item);
  if (pill == std::end(kPills)) return {};
  constexpr int64_t kMost = 999;
  Json hero = heroOf(player, id);
  if (!hero || count < 1 || count > kMost) return refuse("无法使用");
  const int lord = player.data("getPlayerInfo")["ulevel"].as<int>();
  const HeroLevel before = HeroLevel::of({plainHero(hero)}), after = before.after(pill->exp * count, lord);
  if (before.room(lord) == 0) return refuse("武将等级不得高于主公");

  const int64_t own = std::min(count, held(player, item));  // the others are sold to him
  if (!payGold(player, (count - own) * ConfigData::find("shop", item, 1)["price"].whole())) return refuse("元宝不足");
  if (own > 0) pay(player, fmt::format("{}|{}", item, own));
  hero.set("h_lv", after.level);
  hero.set("h_exp", after.exp);
  keepHero(player, hero);
  const Json gain =
      Json::map({{"h_id", id}, {"blv", before.level}, {"bexp", before.exp}, {"alv", after.level}, {"aexp", after.exp}, {"exp", pill->exp * count}});
  return ok(Json::array({Json::map({{"itemid", HERO_EXP}, {"count", gain}})}));
}
