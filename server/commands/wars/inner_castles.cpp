/*
 * Lets the people of a state build up its famous cities and turn one of them into the capital.
 * Work raises a city level by level; one at the highest level can be founded as a capital, and
 * then work and gifts both have to fill up. Progress lies in the record of each inner castle,
 * while the state's record holds the id of its capital, so the two have to change together.
 * Whatever adds progress stores it first and then calls riseIfReady().
 */
#include "server/commands/wars/inner_castles.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/player_ids.h"
#include "server/commands/wars/built_cities.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

using namespace CityStage;

// How one is built: by work, and a capital also by gifts.
struct Gift {
  int64_t kind;                                            // as the command names it
  const char* name;                                        // in the fields of the record
  ItemId item;
  int64_t once, needed;
};
constexpr auto kFlag = static_cast<ItemId>(70);
// Twenty donations of coin or wood fill their part. A kind that isn't in this table counts as work
// in contribute().
constexpr Gift kGifts[] = {{2, "coin", SILVER, 500'000, 10'000'000}, {3, "wood", WOOD, 500'000, 10'000'000}, {4, "flag", kFlag, 1, 1000}};
constexpr int64_t kStep = 250, kFreeSteps = 5, kPrice = 50;     // of work; free ones a day; gold for one more
constexpr const char* kSteps = "innerCastleSteps";

std::string given(const Gift& gift) { return fmt::format("capital_exp_{}", gift.name); }
// A city of level 2 needs 2 * 1000 = 2000, or 8 steps of 250; at the other stages the level
// doesn't matter.
int64_t workFor(const Json& castle) {
  constexpr int64_t kALevel = 1000, kForCapital = 10'000;
  return castle["capital_lv"].whole() == City ? castle["castle_lv"].whole() * kALevel : kForCapital;
}
// rise() sets castle_exp back to 0, so a city that can't rise further would seem to have no work
// done; the full amount makes it count as finished. A founded capital starts at the highest level
// too, so it is kept out of this.
int64_t workDone(const Json& castle) {                     // the highest level is the end of it, but for a capital
  const bool isFinished = castle["capital_lv"].whole() != Founded && castle["castle_lv"].whole() >= kHighestCity;
  return isFinished ? workFor(castle) : castle["castle_exp"].whole();
}
// Paid steps are counted as well: after seven the difference is -2 and has to be cut to 0.
int64_t freeSteps(const Player& player) { return std::max<int64_t>(0, kFreeSteps - doneToday(player, kSteps)); }

// Whole division makes the rings: a distance of 0 to 19 gives 3, 20 to 39 gives 2, 40 to 59 gives
// 1.
int64_t ringOf(Spot site) {                                // from the edge of the centre to its middle
  constexpr int kStride = 20, kRings = 3;
  return kRings - site.ringTo(Spot::capital()) / kStride;
}

void tellLevels(Player& player, Spot city) {
  const Json castle = innerCastle(player, city);
  player.everybody->push(EventName::CPT_CITY_LV_CHANGE,
                         fmt::format("{},{},{}", city.castleId(), castle["castle_lv"].whole(), castle["capital_lv"].whole()));
}

// Everybody is told after the change, because tellLevels() reads the record again.
void rise(Player& player, Spot city, int64_t level, CityStage::Id stage) {
  changeInnerCastle(player, city, [&](Json& castle) {
    castle.set("castle_lv", level);
    castle.set("capital_lv", stage);
    castle.set("castle_exp", 0);
  });
  tellLevels(player, city);
}

// Does nothing until the work is full. A finished city of the highest level passes that test too,
// and only the check of its level stops it. For a founded capital work and gifts may be completed
// in any order, so build() and donate() both call this.
void riseIfReady(Player& player, Spot city) {
  const Json castle = innerCastle(player, city);
  const int64_t level = castle["castle_lv"].whole(), stage = castle["capital_lv"].whole();
  if (workDone(castle) < workFor(castle)) return;
  if (stage == City && level < kHighestCity) rise(player, city, level + 1, City);
  const auto isFull = [&castle](const Gift& gift) { return castle[given(gift)].whole() >= gift.needed; };
  if (stage == Founded && std::ranges::all_of(kGifts, isFull)) rise(player, city, kCapitalCity, Capital);
}

// ---- Commands

Json build(Player& player, const Land& city) {
  const Json before = innerCastle(player, city.spot());
  const int64_t done = workDone(before), needed = workFor(before);
  // A finished city still takes steps while it lacks soldiers, since a step also reinforces it.
  const bool isFinished = done >= needed, isManned = !lacksSoldiers(player, city);
  if (isFinished && isManned) return refuse("名城已建设完成");
  // Read before countToday(): with four steps done the fifth is still free, and the sixth costs 50
  // gold.
  const int64_t price = freeSteps(player) > 0 ? 0 : kPrice;
  if (!payGold(player, price)) return refuse("元宝不足");
  countToday(player, kSteps);
  changeInnerCastle(player, city.spot(), [&](Json& castle) {
    if (!isFinished) castle.set("castle_exp", std::min(needed, done + kStep));
    countIn(castle, "build_count");
  });
  if (!isManned) reinforce(player, city);
  riseIfReady(player, city.spot());
  return ok(price ? itemText(GOLD, price) : "", innerCastleRecord(player, city)["new_inner_castle"], isManned ? 0 : 1);
}

Json donate(Player& player, const Land& city, const Gift& gift) {
  const Json before = innerCastle(player, city.spot());
  const int64_t now = before[given(gift)].whole();
  const std::string price = itemText(gift.item, gift.once);
  // Stands before pay(), so nothing is taken for a part that is full or a city that isn't founded.
  if (before["capital_lv"].whole() != Founded || now >= gift.needed) return refuse("当前进度已满");
  if (!pay(player, price)) return tooPoor(player, price);
  // buildCapital() adds amounts that aren't whole donations, so the last one can go over:
  // 9,800,000 + 500,000 coin is stored as 10,000,000.
  changeInnerCastle(player, city.spot(), [&](Json& castle) { castle.set(given(gift), std::min(gift.needed, now + gift.once)); });
  riseIfReady(player, city.spot());
  return ok(price, innerCastleRecord(player, city)["new_inner_castle"], 0);
}

Json contribute(Player& player, const Json& castleId, int64_t kind) {
  constexpr int64_t kLevel = 130;
  const Land city = landAt(player, castleId);
  const auto gift = std::ranges::find(kGifts, kind, &Gift::kind);
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (gift != std::end(kGifts)) return donate(player, city, *gift);
  return player.profile().level() < kLevel ? refuse("主公等级未达130级，无法参与建设") : build(player, city);
}

// castle_id in the state's record keeps it to one capital. It is set along with the stage, because
// buildCapital() finds the city by this id and then asks for Founded.
Json found(Player& player, const Json& castleId) {
  const Land city = landAt(player, castleId);
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (stateRecord(player, stateOf(player))["castle_id"].whole() > 0) return refuse("本国已有国都");
  if (innerCastle(player, city.spot())["castle_lv"].whole() < kHighestCity) return refuse("名城等级不足");
  setOfState(player, stateOf(player), "castle_id", castleId);
  rise(player, city.spot(), kHighestCity, Founded);
  return ok(innerCastleRecord(player, city)["new_inner_castle"]);
}

Json candidates(const Player& player) {                    // for its prefect
  Json all = Json::array();
  for (const Json& who : members(player, stateOf(player))) {
    Json row = Json::map({{"prefect", 0}});
    for (const char* field : {"uid", "uname", "uchief", "upower", "ulevel"}) row.set(field, who[field]);
    // Looks through all inner castles, so a lord who is prefect of one can't be appointed to a
    // second.
    for (const Json& castle : innerCastles(player))
      if (castle["prefect"] == who["uid"]) row.set("prefect", 1);
    all.add(row);
  }
  return all;
}

Json appointPrefect(Player& player, int64_t uid, const Json& castleId) {
  const Land city = landAt(player, castleId);
  const Json who = rows::find(candidates(player), "uid", uid);
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (player.profile().post() != 1) return refuse("只有国王才能任命太守");
  // A lord of another state isn't among the candidates, so he is refused here as well.
  if (!who || who["prefect"].flag()) return refuse("无法任命");
  changeInnerCastle(player, city.spot(), [uid](Json& castle) { castle.set("prefect", uid); });
  return ok(innerCastleRecord(player, city)["new_inner_castle"]);
}

const Command replies[] = {
    {"buildNewInnerCastle", [](Player& player, const Json& arguments) { return contribute(player, arguments.el(1), arguments.el(2).whole()); }},
    {"establishCapital", [](Player& player, const Json& arguments) { return found(player, arguments.el(1)); }},
    {"getNewInnerPrefect", [](Player& player, const Json&) { return ok(candidates(player)); }},
    {"appointPrefect", [](Player& player, const Json& arguments) { return appointPrefect(player, arguments.el(1).whole(), arguments.el(2)); }},
};

}  // namespace

bool isHisCity(const Player& player, const Land& land) { return land.type() == LandType::NEW_FAMOUS && isHis(player, land); }

Json innerCastleRecord(Player& player, const Land& city) {
  const Json castle = innerCastle(player, city.spot());
  const std::string price = itemText(GOLD, kPrice);
  // The prefect is looked up under the state's number plus kImperial, while state_owner goes out
  // without it.
  Json record = Json::map({{"castle_lv", castle["castle_lv"]},
                           {"capital_lv", castle["capital_lv"]},
                           {"circle", ringOf(city.spot())},
                           {"state_owner", city.state()},
                           {"prefect_name", member(player, city.state() + kImperial, castle["prefect"].whole())["uname"].text()},
                           {"build_count", castle["build_count"].whole()},
                           {"daily_build_free", kFreeSteps},
                           {"build_free", freeSteps(player)},
                           {"normal_stuff", price},
                           {"defender_soldier_recover", reinforcement(city)},
                           {"castle_exp", workDone(castle)},
                           {"upgrade_exp", workFor(castle)}});
  for (const Gift& gift : kGifts) {
    record.set(fmt::format("{}_stuff", gift.name), itemText(gift.item, gift.once));
    record.set(given(gift), castle[given(gift)].whole());
    record.set(fmt::format("upgrade_{}", gift.name), gift.needed);
  }
  return Json::map({{"new_inner_castle", record}, {"new_inner_castle_extra_building", housesOf(player, city.spot())}});
}

// An ordinary city keeps its level and work; a founded or finished capital falls back to a city of
// the highest level with no work done.
void changeHands(Player& player, const Land& city) {
  changeInnerCastle(player, city.spot(), [](Json& castle) {
    castle.remove("prefect");
    for (const Gift& gift : kGifts) castle.remove(given(gift));          // the next capital there has to be built anew
  });
  // Without this found() would go on refusing the loser a new capital.
  if (const int64_t loser = capitalOf(player, city.spot())) setOfState(player, loser, "castle_id", 0);
  if (innerCastle(player, city.spot())["capital_lv"].whole() == City)
    tellLevels(player, city.spot());
  else
    rise(player, city.spot(), kHighestCity, City);
}

// One call adds 100 work, 100,000 coin, 100,000 wood and 10 flags, so a hundred calls complete a
// capital even if no player helps.
void buildCapital(Player& everybody, int64_t state) {
  constexpr int64_t kParts = 100;                          // of all that it takes
  const int64_t castleId = stateRecord(everybody, state)["castle_id"].whole();
  const Spot site = Spot::of(castleId);
  if (!isImperial(state) || castleId <= 0 || innerCastle(everybody, site)["capital_lv"].whole() != Founded) return;
  changeInnerCastle(everybody, site, [](Json& castle) {
    const auto bring = [&castle](const std::string& field, int64_t needed) {
      castle.set(field, std::min(needed, castle[field].whole() + needed / kParts));
    };
    bring("castle_exp", workFor(castle));
    for (const Gift& gift : kGifts) bring(given(gift), gift.needed);
  });
  riseIfReady(everybody, site);
}

}  // namespace server
