// The drill ground: whoever has a seat there learns more from every fight, the better he is the more.
#include "server/commands/cabinet/drill_ground.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "server/heroes.h"
#include "server/purse.h"

namespace server {
namespace {

// The seat's number and the flag are written together in seat(), so that one is 0 exactly when the
// other is.
constexpr const char *kSeats = "drillSeats", *kSeat = "seat", *kSits = "military_ground";      // how many he has; fields of a hero

// A seat with an add_rate of 1000 and a hero of quality 3 give 1000 + 3 * 200 = 1600, that is 16%.
// An empty seat shows its own rate alone.
int64_t rateOf(int64_t seat, const Json& hero) {           // 1500 is 15%
  constexpr int64_t kForQuality = 200;
  return ConfigData::row("military_ground", seat)["add_rate"].whole() + (hero ? kForQuality * plainHero(hero)["h_qua"].whole() : 0);
}

// An empty hero is passed over, so train may hand in whatever it finds on a seat without testing
// it.
void seat(Player& player, const Json& hero, int64_t place) {        // 0: he leaves it
  if (!hero) return;
  player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& row) {
    row.set(kSeat, place);
    row.set(kSits, place ? 1 : 0);
  });
}

Json show(const Player& player) {
  const Json heroes = player.world["heroes"];
  const int64_t count = player.world[kSeats].whole();
  Json seats = Json::array(), answer = Json::map();
  for (int64_t id = 1; id <= count; ++id) {
    // The seats keep no list of heroes; who sits there is found through the field in the hero's
    // row. This relies on one hero for each number.
    const Json hero = rows::find(heroes, kSeat, id);
    Json row = Json::map({{"id", id}, {"add_rate", rateOf(id, hero)}});
    if (hero) row.set("hero_info", heroRecord(player, hero));
    seats.add(row);
  }
  answer.set("data", seats);
  // Is left out when the table has no further seat, while build refuses in the same case.
  if (const Json next = ConfigData::find("military_ground", count + 1))
    answer.set("next", Json::map({{"id", count + 1}, {"open_gold", next["open_gold"]}}));
  return ok(answer);
}

// Seats are bought in order, since the count is also the number of the last one. The gold is taken
// before the count grows, so a failed payment opens nothing.
Json build(Player& player) {
  const int64_t next = player.world[kSeats].whole() + 1;
  const Json place = ConfigData::find("military_ground", next);
  if (!place) return refuse("栏位已达上限");
  const int64_t price = place["open_gold"].whole();
  if (!payGold(player, price)) return refuse("元宝不足");
  player.world.set(kSeats, next);
  return ok(price);
}

Json train(Player& player, int64_t place, int64_t id) {
  const Json heroes = player.world["heroes"], hero = rows::find(heroes, "h_id", id);
  // Place 0 must not pass: it marks heroes who have left their seat, and seat() would take it as
  // leaving.
  if (place < 1 || place > player.world[kSeats].whole() || !hero) return refuse("没有这名武将");
  // He may not take a second seat while he holds one.
  if (hero[kSits].flag()) return refuse("武将已在校场");
  // Whoever sat there leaves first, or two heroes would share the number.
  seat(player, rows::find(heroes, kSeat, place), 0);
  seat(player, hero, place);
  return ok();
}

const Command replies[] = {
    {"getMilitaryGroundInfo", [](Player& player, const Json&) { return show(player); }},
    {"addMilitaryGroundSeat", [](Player& player, const Json&) { return build(player); }},
    {"setMilitaryGroundHero", [](Player& player, const Json& arguments) { return train(player, arguments.el(1).whole(), arguments.el(2).whole()); }}};

}  // namespace

// Works on the stored seat: 1000 at a rate of 1600 become 1000 + 160 = 1160. The division drops
// fractions, so 3 at that rate stay 3. The flag is tested first, which spares rateOf a hero
// without a seat.
int64_t drilled(const Player& player, int64_t id, int64_t exp) {
  const Json hero = heroRow(player, id);
  return hero[kSits].flag() ? exp + exp * rateOf(hero[kSeat].whole(), hero) / 10000 : exp;
}

}  // namespace server
