// The heroes of a player: who joins him, and where they serve.
#include "server/heroes.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/office_levels.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/techs.h"

namespace server {
namespace {

int64_t armyPlaces(const Player& player) {
  constexpr int kCommand = 51;                             // technology
  // The larger of the two counts, not their sum: 3 from the player's data and 5 from the
  // technology give 5 places.
  return std::max(player.data("getEmployHeroMaxNum").whole(), techValue(player, kCommand));
}
int64_t placesOf(const Player& player, Duty duty) {        // as clients know them too
  const int64_t level = player.profile().level();
  // Counts the levels already reached, one place for each. Needed levels of 10, 20 and 30 would
  // give a lord of level 25 two places.
  const auto opened = [level](const auto& levels) { return std::ranges::count_if(levels, [level](int64_t needed) { return needed <= level; }); };
  if (duty == Duty::Army) return armyPlaces(player);
  return duty == Duty::Wall ? opened(kGuardLevels) : opened(kTreasuryLevels);
}

Json recordOf(const Player& player, int64_t hero) { return heroRecord(player, heroRow(player, hero)); }
void serve(Player& player, int64_t id, Duty duty) {
  player.change("heroes", "h_id", id, [&](Json& hero) { hero.set("enable", duty); });
}

Json exchangeGear(Player& player, int64_t one, int64_t other) {
  Json moved = Json::array();
  for (const Json& piece : pieces(player, EQUIPMENT)) {
    const int64_t hero = piece["hero_id"].whole();
    // Each piece is judged by the wearer it had when the list was made, so one pass exchanges both
    // sets. When only one of the two wears something, all of it goes to the other.
    if (hero == one || hero == other)
      moved.add(changePiece(player, EQUIPMENT, piece["ue_id"].whole(), [&](Json& now) { now.set("hero_id", hero == one ? other : one); }));
  }
  // Nothing instead of an empty list, because the callers test the answer to learn whether any
  // gear moved.
  return moved.size() ? moved : Json();
}

// To a duty: who comes, whom he replaces or 0, and 1 when the two exchange their gear.
Json assign(Player& player, const Json& arguments, Duty duty) {
  // An "other" of 0 means that nobody is replaced and a free place is needed.
  const int64_t id = arguments.el(1).whole(), other = arguments.el(2).whole();
  const Json all = player.world["heroes"], hero = rows::find(all, "h_id", id), replaced = rows::find(all, "h_id", other);
  const int64_t serving = std::count_if(all.begin(), all.end(), [duty](const Json& row) { return Hero{row}.duty() == duty; });
  if (!hero) return refuse("没有这名武将");
  if (Hero{hero}.duty() == duty) return refuse("该武将已上阵");
  // Neither may be on a march, the one who comes or the one who goes. Without a replaced hero the
  // second test finds nothing.
  if (hero["in_attack"].flag() || replaced["in_attack"].flag()) return refuse("武将出征中");
  // A replaced hero must serve in this very duty, so the number of those serving stays the same
  // and a full office is no hindrance. With 3 places and 3 serving, a hero can come only in
  // exchange for one of them.
  if (other ? Hero{replaced}.duty() != duty : serving >= placesOf(player, duty)) return refuse("武将数量已满");
  // The gear moves before the records are made below, so that these show each hero with what he
  // has on afterwards.
  const Json moved = other && arguments.el(3).flag() ? exchangeGear(player, id, other) : Json();
  if (other) serve(player, other, Duty::Free);
  serve(player, id, duty);
  // For the army the id alone is answered; the other duties add the hero's new record.
  if (!other) return duty == Duty::Army ? ok(id) : ok(id, Json(), recordOf(player, id));
  // recordOf reads the rows again, since "hero" and "replaced" were taken before the changes.
  return ok(id, moved ? 1 : 0, moved, recordOf(player, id), recordOf(player, other));
}

Json relieve(Player& player, int64_t id) {
  const Json hero = heroRow(player, id);
  // Heroes of the army are refused here. In this code they leave it when assign puts another in
  // their place.
  if (const Duty duty = Hero{hero}.duty(); duty != Duty::Resource && duty != Duty::Wall) return refuse("武将无法下阵");
  if (hero["in_attack"].flag()) return refuse("武将出征中");
  serve(player, id, Duty::Free);
  return ok(recordOf(player, id));
}

Json lineUp(Player& player, const std::vector<int64_t>& order) {
  // The whole order is tested before the first hero is changed, so one wrong id leaves every place
  // as it was.
  if (std::ranges::any_of(order, [&](int64_t id) { return Hero{heroRow(player, id)}.duty() != Duty::Army; })) return refuse("没有这名武将");
  for (size_t place = 0; place < order.size(); ++place)
    player.change("heroes", "h_id", order[place], [place](Json& hero) { hero.set("in_defend", place + 1); });
  return ok();
}

const Command replies[] = {
    {"getEmployHeroMaxNum", [](Player& player, const Json&) { return ok(armyPlaces(player)); }},
    {"doEnableHeroBattle", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Army); }},
    {"doEnableHeroRes", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Resource); }},
    {"doEnableHeroDefend", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Wall); }},
    {"doSetHeroUnEnableStatus", [](Player& player, const Json& arguments) { return relieve(player, arguments.el(1).whole()); }},
    {"swapHeroEquip",
     [](Player& player, const Json& arguments) {
       const int64_t replaced = arguments.el(1).whole(), hero = arguments.el(2).whole();
       const Json moved = exchangeGear(player, replaced, hero);
       return moved ? ok(moved, recordOf(player, replaced), recordOf(player, hero)) : ok();
     }},
    {"setDefendSequence", [](Player& player, const Json& arguments) { return lineUp(player, numbers(arguments.el(1).text())); }},
    {"getHeros", [](Player& player, const Json& arguments) { return ok(heroesOn(player, arguments.el(1).as<Duty>())); }},
    {"getEnableHeros", [](Player& player, const Json&) { return ok(heroesOn(player)); }},
    {"getHeroDetail",
     [](Player& player, const Json& arguments) {
       const Json row = heroRow(player, arguments.el(1).whole());
       return row ? ok(heroRecord(player, row)) : refuse("没有这名武将");
     }},
};

// Who is there already brings general's orders instead.
Json employ(Player& player, int64_t id) {
  constexpr int kOrders = 11017;
  const Json known = ConfigData::find("hero", id);
  if (!known) return {};
  constexpr int64_t kMost = 10;                            // he has served elsewhere, and is no recruit beside a grown lord's heroes
  // Half the lord's level, from 1 to 10: a lord of level 1 gets him at 1, one of level 15 at 7,
  // one of level 40 at 10.
  const int64_t level = std::clamp<int64_t>(player.profile().level() / 2, 1, kMost);
  // newHero answers nothing for a hero who is there already, and only then does the code go on to
  // the orders.
  if (const Json joined = newHero(player, id, level)) return Json::map({{"itemid", HERO_CARD}, {"count", joined}});
  // Five for each step of the quality in the table, whatever quality the player's own hero has
  // reached: quality 4 brings 20.
  Json orders = give(player, itemText(kOrders, 5 * known["h_qua"].whole())).el(1);
  // Tells which hero the orders stand for, as the item itself does not say.
  orders.set("hid", id);
  return orders;
}

const Gain gain{HERO_CARD, employ};

}  // namespace

}  // namespace server
