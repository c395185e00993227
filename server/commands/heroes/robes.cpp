// The robes of heroes: who has which, what he wears, and what the shop asks for one.
#include "server/commands/heroes/robes.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "server/worth.h"

namespace server {
namespace {

constexpr int64_t kTokens = 68;

// Replaces the hero's whole list, kept under his id as text. Callers therefore pass all his robes,
// not only the changed one.
void keepRobes(Player& player, int64_t hero, const Json& robes) { player.set("robes", std::to_string(hero), robes); }

Json offerOf(const Player& player, int64_t robe) { return rows::find(player.world["robesForSale"], "skid", robe); }

Json missing(const Player& player) {                       // by hero
  Json all = Json::map();
  for (const Json& robe : ConfigData::rows("hero_skin")) {
    const int64_t id = robe["skid"].whole(), hero = robe["hid"].whole();
    if (hasRobe(player, id)) continue;
    // The list under the hero's id is taken out, made longer by one and set again; his first
    // missing robe starts it.
    Json rest = all[std::to_string(hero)];
    rest.add(Json::map({{"skid", id}, {"isEnterShop", offerOf(player, id) ? 1 : 0}, {"desc", "参加武将活动获得"}}));
    all.set(std::to_string(hero), rest);
  }
  return all;
}

Json wear(Player& player, int64_t hero, int64_t robe) {    // below 0: none
  Json all = Json::array();
  // Only a robe above 0 must be his. Any other number passes, matches no robe below and so takes
  // off whatever he wears.
  if (robe > 0 && !rows::find(robesOf(player, hero), "skid", robe)) return refuse("尚未拥有");
  for (Json each : robesOf(player, hero)) {
    // Every robe is marked anew, so at most one is worn: choosing 12 among 11, 12 and 13 gives 0,
    // 1, 0.
    each.set("status", each["skid"].whole() == robe ? 1 : 0);
    all.add(each);
  }
  // A hero without robes gets no empty list stored.
  if (all.size()) keepRobes(player, hero, all);
  return ok();
}

Json shelf(const Player& player) {
  // Sent to the client as "owner". ForSale must stay 0, because buy refuses every offer whose
  // "owner" is not 0.
  enum { ForSale, Owned, LacksHero };
  Json all = Json::array();
  for (const Json& offer : Json(player.world["robesForSale"])) {
    const Json robe = ConfigData::row("hero_skin", offer["skid"].whole());
    const bool owned = hasRobe(player, offer["skid"].whole());
    const bool hasHero = static_cast<bool>(heroRow(player, robe["hid"].whole()));
    // Having the robe comes before having the hero: a robe already owned shows as Owned even when
    // its hero does not serve the player. "count" holds the robe's id, not a number of pieces.
    all.add(Json::map({{"itemid", HERO_SKIN},
                       {"count", offer["skid"]},
                       {"price", offer["price"]},
                       {"index", robe["index"]},
                       {"hid", robe["hid"]},
                       {"owner", owned     ? Owned
                                 : hasHero ? ForSale
                                           : LacksHero}}));
  }
  return Json::map({{"count", held(player, kTokens)}, {"skinShopcfg", all}});
}

Json buy(Player& player, int64_t robe) {
  // Looked up on the shelf rather than in the raw offers, so that the same answer also tells
  // whether he owns the robe or lacks its hero. The key is "count", where shelf puts the robe's
  // id.
  const Json offer = rows::find(shelf(player)["skinShopcfg"], "count", robe);
  if (!offer || offer["owner"].flag()) return refuse("无法购买");
  if (!pay(player, offer["price"].text())) return tooPoor(player, offer["price"].text());
  // The robe's id stands where other items have their number, and dress gets it as such.
  return ok(give(player, itemText(HERO_SKIN, robe)).el(1));
}

Json dress(Player& player, int64_t robe) {                 // a second one of a kind is cut up
  constexpr int kBrocade = 10;
  const int64_t hero = ConfigData::find("hero_skin", robe)["hid"].whole();
  // A robe that the table does not know has hero 0 and brings nothing.
  if (!hero) return {};
  // Ten of the item whose number in hand shelf shows; the list of robes stays as it is.
  if (hasRobe(player, robe)) return give(player, itemText(kTokens, kBrocade)).el(1);
  Json own = robesOf(player, hero);
  // A new robe is added unworn, so the one he wears stays on until wear is asked for another.
  own.add(Json::map({{"skid", robe}, {"status", 0}}));
  keepRobes(player, hero, own);
  return Json::map({{"itemid", HERO_SKIN}, {"count", robe}});
}

const Gain gain{HERO_SKIN, dress};
const Strength robes{[](const Player& player, const Json& hero, Worth& worth) {      // all that he has, worn or not
  for (const Json& robe : robesOf(player, hero["h_id"].whole()))
    for (const Ability& ability : ConfigData::getSkinAddInfo(robe["skid"].as<int>())) worth.add(ability.type, ability.value);
}};
const Command replies[] = {
    {"getAllHeroSkin", [](Player& player, const Json&) { return ok(player.world["robes"], missing(player)); }},
    {"setHeroSkin", [](Player& player, const Json& arguments) { return wear(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getHeroSkinShopInfo", [](Player& player, const Json&) { return ok(shelf(player)); }},
    {"buyHeroSkin", [](Player& player, const Json& arguments) { return buy(player, arguments.el(1).whole()); }},
};

}  // namespace

// The table leads from the robe to its hero, and only that hero's list is searched. Whether the
// hero himself serves the player is not asked.
bool hasRobe(const Player& player, int64_t robe) {
  return static_cast<bool>(rows::find(robesOf(player, ConfigData::find("hero_skin", robe)["hid"].whole()), "skid", robe));
}

}  // namespace server
