// Two compasses: each turn of the lucky one lights its sector, and with the eighth the supreme one opens for that day.
#include "engine/time.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kActivity = 421, kSectors = 8, kFreeADay = 5, kPieces = 50;
constexpr int kTreasure = 42102, kLucky = 1, kFree = 1, kTen = 3;          // kTreasure: the kind by which a client knows it
// The first index is the compass, 0 for the lucky one; the second is the amount, 0 for one turn
// and 1 for ten.
constexpr int64_t kPrices[2][2] = {{100, 900}, {200, 1800}};               // of one turn and of ten, on either

// The defaults are the state at the start of a day, and compassOf() relies on them when it begins
// a new one.
struct Compass {
  int64_t free = kFreeADay, pieces = 0;
  Json lit = Json::array(), won = Json::array();           // sectors of the lucky and of the supreme one
  bool isOpen() const { return lit.size() == kSectors; }
};

// At 05:59 the shifted time is 23:59 of the day before, so that turn still belongs to yesterday;
// at 06:00 it is midnight of today.
int64_t dayOf(int64_t time) {                              // it begins at six
  constexpr int64_t kSixHours = 6 * 3600;
  return Time::midnight(time - kSixHours);
}

// On a new day the pieces alone are carried over; free turns and both lists of sectors start
// again. Nothing is written here, so a mere look at the compass does not change what is kept.
Compass compassOf(const Player& player) {
  const Json kept = player.world["compass"];
  if (dayOf(kept["day"].whole()) != dayOf(player.now())) return {.pieces = kept["pieces"].whole()};
  return {kept["free"].whole(), kept["pieces"].whole(), kept["lit"], kept["won"]};
}
void keep(Player& player, const Compass& compass) {
  // The moment itself is kept as the day, and compassOf() passes it through dayOf() before it
  // compares.
  player.world.set(
      "compass", Json::map({{"day", player.now()}, {"free", compass.free}, {"pieces", compass.pieces}, {"lit", compass.lit}, {"won", compass.won}}));
}

std::string textOf(const Json& sectors) {
  std::string all;
  for (const Json& sector : sectors) addField(all, sector.text());
  return all;
}
Json record(const Compass& compass) {
  return Json::map({{"free", compass.free},
                    {"sum_free", kFreeADay},
                    {"light", textOf(compass.lit)},
                    {"islightall", compass.isOpen() ? 1 : 0},
                    {"get", textOf(compass.won)},
                    {"piece_weapon", compass.pieces},
                    {"piece_weapon_need", kPieces},
                    {"gold_normal", kPrices[0][0]},
                    {"gold_normal_10", kPrices[0][1]},
                    {"gold_senior", kPrices[1][0]},
                    {"gold_senior_10", kPrices[1][1]}});
}

// The first sector of the supreme one holds pieces; enough of them are the treasure.
Json treasureFor(Player& player, Compass& compass) {
  // With 10 at a time and 50 needed, the fifth hit brings the treasure: 40 + 10 - 50 leaves 0.
  // Before that the answer is empty, which the caller tests.
  constexpr int64_t kAtOnce = 10;
  compass.pieces += kAtOnce;
  if (compass.pieces < kPieces) return {};
  compass.pieces -= kPieces;
  Json treasure = give(player, player.world["wheels"]["treasure"]).el(1);
  treasure.set("item_type", kTreasure);
  return treasure;
}

// A payment of 1 is a free turn, 3 is ten turns, and any other number is one paid turn. The
// compass is a local copy until keep(), so a refusal leaves the kept state as it was.
Json turn(Player& player, int64_t tab, int64_t payment) {
  Compass compass = compassOf(player);
  const bool isLucky = tab == kLucky;
  const int count = payment == kTen ? 10 : 1;
  if (!isLucky && !compass.isOpen()) return refuse("至尊罗盘未开启！");
  if (payment == kFree && (!isLucky || compass.free <= 0)) return refuse("免费次数已用完");
  // Ten turns of the supreme one cost kPrices[1][1], which is 1800.
  const int64_t price = payment == kFree ? 0 : kPrices[isLucky ? 0 : 1][payment == kTen ? 1 : 0];
  if (!payGold(player, price)) return refuse("元宝不足");
  if (payment == kFree)
    --compass.free;
  else
    give(player, Json::array({player.data("getBaseRewardCfg")[payment == kTen ? "act421_ten" : "act421_one"]}));
  Json prizes = Json::array();
  int sector = 0;
  for (Drawn& drawn : draw(player, player.world["wheels"][isLucky ? "421" : "supreme"], count)) {
    sector = drawn.place;
    Json& marked = isLucky ? compass.lit : compass.won;
    // isOpen() goes by the size of the list, so a sector that comes twice must be entered once.
    if (!rows::has(marked, sector)) marked.add(sector);
    if (!isLucky && sector == 1)
      if (const Json treasure = treasureFor(player, compass)) drawn.gain.add(treasure);
    prizes.add(drawn.gain);
  }
  keep(player, compass);
  // Of ten turns the client is told the last sector alone, but the prizes of all; a single turn
  // answers with its gain itself and not with a list of gains.
  return ok(record(compass), Json::array({sector}), count == 1 ? prizes.el(1) : prizes, price);
}

const RedSpot redSpot{kActivity, [](const Player& player) { return compassOf(player).free > 0; }};
const Command replies[] = {
    {"getAct421Info", [](Player& player, const Json&) { return ok(Json::array(), record(compassOf(player))); }},
    {"doAct421", [](Player& player, const Json& arguments) { return turn(player, arguments.el(1).whole(), arguments.el(2).whole()); }}};

}  // namespace
}  // namespace server
