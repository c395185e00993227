// Barracks: a team is trained while others wait, as many as the barracks have been extended for.
#include "server/commands/buildings/barracks.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/commands/buildings/office.h"
#include "server/commands/city/production.h"
#include "server/commands/heroes/soldiers.h"
#include "server/deeds.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "server/talk.h"
#include "server/techs.h"

namespace server {
namespace {

using namespace BuildingType;

// Each barracks has one production row, holding the team in training and, under waiting, the teams
// behind it. Recruiting sizes a team by speed and free room, prices it, and either starts the row
// or joins its queue; cancelling takes a waiting team out and returns its price, and collecting
// turns the finished team into soldiers. Commands reach their barracks through inCamp. All share
// getAllSoldiers, whose third element keeps the bought levels and whose fourth names the troop of
// the militia.
constexpr double kWhole = 10000;

// Ties a barracks to the two f_type names under which its levels are kept. Each level of places
// admits one more waiting team and adds room for soldiers; time is the level that addTime raises.
struct Camp {
  int barracks;
  const char *places, *time;                               // what can be raised, as "getAllSoldiers" calls it
};
constexpr Camp kCamps[] = {{BARRACKS_FOOT, "footSoldier", "footSoldierBuyTs"},
                           {BARRACKS_ARCHER, "arrowSoldier", "arrowSoldierBuyTs"},
                           {BARRACKS_CAVALRY, "horseSoldier", "horseSoldierBuyTs"},
                           {BARRACKS_MILITIA, "normalSoldier", "normalSoldierBuyTs"}};
// Answers null for anything but the four barracks. inCamp turns that into a refusal, but roomIn
// uses the result unchecked and must be given one of the four.
const Camp* campOf(const Json& barracks) {
  const auto found = std::ranges::find(kCamps, barracks.as<int>(), &Camp::barracks);
  return found == std::end(kCamps) ? nullptr : found;
}

// The militia trains the troop stored for it. The others are matched by their distance from
// BARRACKS_FOOT, so barracks and troops have to be numbered in the same order: the barracks after
// foot trains the troop after foot.
int64_t troopOf(const Player& player, int barracks) {
  return barracks == BARRACKS_MILITIA ? player.world["getAllSoldiers"].el(4).whole() : barracks - BARRACKS_FOOT + SoldierType::FOOT;
}

// A name without a row counts as level 0, so nothing has to be set up before the first purchase.
int64_t raised(const Player& player, std::string_view what) {
  for (const Json& each : player.world["getAllSoldiers"].el(3))
    if (each["f_type"].text() == what) return each["f_lv"].whole();
  return 0;
}
// The old row is taken out and a new one added at the end, which keeps one row for each name. The
// level is read beforehand, while the old row is still there.
void raise(Player& player, std::string_view what) {
  const int64_t level = raised(player, what) + 1;
  player.changePart("getAllSoldiers", 3, [&](Json& all) {
    const auto before = std::ranges::find_if(all, [what](const Json& each) { return each["f_type"].text() == what; });
    // Positions count from 1 here and distances from 0, hence the 1 added: a row at distance 2 is
    // the third.
    if (before != all.end()) all.remove(std::ranges::distance(all.begin(), before) + 1);
    all.add(Json::map({{"f_type", what}, {"f_lv", level}}));
  });
}

// A row whose get is 1 is waiting to be collected and is no longer shown as in training.
Json working(const Json& row) {
  Json all = Json::array();
  if (row && row["get"].whole() != 1) all.add(Json::map({{"soldier_count", row["count"]}, {"left_ts", row["leftTime"]}}));
  return all;
}
// A row begins without this list and gets it when a second team queues up.
Json waiting(const Json& row) { return row["waiting"] ? row["waiting"] : Json::array(); }

// What food costs while an activity makes it cheaper, in ten-thousandths. As clients see it, the first that runs decides.
int64_t foodRate(const Player& player, int64_t troop) {
  // The order of the rows matters. While 320 runs, every troop pays 5000 and the others are not
  // looked at. If 321 is the first that runs, foot soldiers pay 2000 and the rest the full 10000,
  // even when 322 runs too.
  constexpr struct {
    int64_t activity, troop, rate;
  } kCheaper[] = {{320, 0, 5000}, {321, SoldierType::FOOT, 2000}, {322, SoldierType::ARCHER, 2000}, {323, SoldierType::RIDER, 2000}};
  for (const auto& each : kCheaper)
    if (activityOf(player, each.activity)) return each.troop == 0 || each.troop == troop ? each.rate : std::llround(kWhole);
  return std::llround(kWhole);
}

Json look(Player& player, const Camp& camp) {
  const int64_t troop = troopOf(player, camp.barracks);
  const Json row = findProduction(player, buildingTypeToProduceType(camp.barracks));
  const Json record = Json::map({{"soldier_count", held(player, soldierItem(troop))},
                                 {"soldier_rate", std::llround(hiringRate(player, troop) * kWhole)},
                                 {"buff", foodRate(player, troop)}});
  return ok(Json::array({record, 0}), working(row), waiting(row));
}

// With a base of 1000 and two extensions of 100 and 150 the room is 1250, or 2500 for the militia.
// Barracks of level 0 have none, whatever has been bought.
int64_t roomIn(const Player& player, int barracks) {       // with what they have been extended by for gold
  const int64_t level = player.levelOf(barracks), bought = raised(player, campOf(barracks)->places);
  if (level == 0) return 0;
  int64_t room = ConfigData::row("lv_barr", level)["barr_max"].whole();
  for (int64_t place = 1; place <= bought; ++place) room += ConfigData::find("lv_gold_barr", place)["g_add_max"].whole();
  return barracks == BARRACKS_MILITIA ? 2 * room : room;
}

// As many as the barracks show, at the price that they show.
Json recruit(Player& player, const Camp& camp, int64_t troop, int64_t minutes) {
  // kTiers is indexed by the troop itself, its first entry being a filler, so the troop must have
  // passed the check against troopOf before it is used.
  constexpr int64_t kMinute = 60, kLongest = 1440, kCheaper = 4007, kTiers[] = {0, 3110, 3120, 3130};
  const std::string type = buildingTypeToProduceType(camp.barracks);
  Json row = findProduction(player, type), queue = waiting(row);
  if (troop < SoldierType::FOOT || troop != troopOf(player, camp.barracks) || minutes < 1 || minutes > kLongest) return refuse("无法招募");
  // Waiting teams carry no troop of their own and share that of the row. A militia that now trains
  // another troop therefore has to finish and collect the old row first.
  if (row && (row["get"].whole() == 1 || row["troop"].whole() != troop)) return refuse("请先收取已招募的士兵");
  // The limit is the number of places bought: with none, only the team in training fits. Without a
  // row the team starts at once and needs no place.
  if (row && static_cast<int64_t>(queue.size()) >= raised(player, camp.places)) return refuse("募兵队列已满");

  const bool isMilitia = camp.barracks == BARRACKS_MILITIA;
  const Json level = ConfigData::find("lv_barr", player.levelOf(camp.barracks));
  // The rate is rounded to the ten-thousandths that look sends, so the number of soldiers agrees
  // with the rate on show.
  const double rate = std::round(hiringRate(player, troop) * kWhole) / kWhole, speed = level["barr_speed"].real() * (1 + rate) * (isMilitia ? 2 : 1);
  const int64_t asked = std::llround(static_cast<double>(minutes) * speed), count = std::min(asked, roomForSoldiers(player, troop));
  // This also stops a speed of 0, which makes asked 0, before the division by speed below.
  if (count <= 0) return refuse("当前兵力已满");
  // With 60 minutes at 50 a minute but room for only 1200 of the 3000, the time becomes 1200 / 50
  // = 24 minutes. The minimum keeps rounding up from exceeding what was asked for.
  minutes = std::min(minutes, static_cast<int64_t>(std::ceil(static_cast<double>(count) / speed)));      // fewer are ready sooner
  const int64_t each = ConfigData::find("soldier_tier", troop, techValue(player, kTiers[troop]))["cost_food"].whole();
  // What has been learned comes off first, but not below 0, and the activity applies to the rest:
  // a cost of 10 less 2 at a rate of 5000 is 8 * 5000 / 10000 = 4.
  const double foodForOne = static_cast<double>(std::max<int64_t>(0, each - techValue(player, kCheaper)) * foodRate(player, troop)) / kWhole;
  // Only the militia pays silver: four fifths of the tier's food cost before any reduction,
  // rounded up. Seven soldiers at 3 make 21, and (84 + 4) / 5 gives 17 for 16.8.
  const int64_t food = std::llround(static_cast<double>(count) * foodForOne), silver = isMilitia ? (count * each * 4 + 4) / 5 : 0;
  const std::string price = fmt::format("1|{},3|{}", silver, food);
  if (!pay(player, price)) return tooPoor(player, price);

  if (count < asked) whisper(player, fmt::format("营中只住得下{}人，多出的粮草没有动用", count));
  if (row) {
    // Numbers go on from the last one given, not from the length of the queue, so cancelling team
    // 3 makes the next one 4 and no two waiting teams share an id.
    const int64_t id = row["last"].whole() + 1;
    // The price is kept with the team, so that cancel returns what was paid even if costs have
    // changed since.
    queue.add(Json::map({{"id", id}, {"soldier_count", count}, {"need_time", minutes * kMinute}, {"type", 1}, {"price", price}}));
    row.set("last", id);
    row.set("waiting", queue);
    replaceProduction(player, type, row);
  } else {
    produce(player, type, minutes * kMinute, Json::map({{"troop", troop}, {"count", count}}));
    did(player, Deed::Recruited, troop, count);            // those who wait count when their turn comes: until then they can be called off
  }
  const Json now = findProduction(player, type);
  return ok(allProductions(player), silver, 0, food, 0, working(now), waiting(now));
}

Json cancel(Player& player, const Camp& camp, int64_t id) {
  const std::string type = buildingTypeToProduceType(camp.barracks);
  Json row = findProduction(player, type), queue = waiting(row);
  // The team in training is not in this list, so it can't be called off or refunded.
  const Json team = rows::find(queue, "id", id);
  if (!team) return refuse("该队列已开始招募");
  rows::remove(queue, "id", id);
  row.set("waiting", queue);
  replaceProduction(player, type, row);
  // Slots stand for items 1 to 4. A stored price names only items 1 and 3, so "1|0,3|400" can fill
  // just the first and third; a price with an item above 4 would need more slots.
  int64_t back[] = {0, 0, 0, 0};
  for (const Json& item : give(player, team["price"])) back[item["itemid"].whole() - 1] = item["count"].whole();
  return ok(back[0], back[1], back[2], back[3]);
}

Json collectSoldiers(Player& player, const Camp& camp) {
  const Json ready = collect(player, buildingTypeToProduceType(camp.barracks));
  if (!ready) return refuse("尚未完成");
  const int64_t count = ready["count"].whole();
  // The troop comes from the row, as recruit stored it, and not from what the militia is set to
  // now.
  give(player, itemText(soldierItem(ready["troop"].whole()), count));
  fillWhoIsHome(player);
  tellOfCity(player, fmt::format("{}完成招募，#5{}#名士兵入营", ConfigData::getBuildingName(camp.barracks), count));
  return ok(Json::map({{"type", ready["troop"]}, {"count", count}}));
}

Json addPlace(Player& player, const Camp& camp) {
  constexpr int kToken = 15000;                            // and the troop
  // A price of 0 is taken as the end of the table, which keeps the level from rising past the rows
  // that roomIn adds up.
  const int64_t price = ConfigData::find("lv_gold_barr", raised(player, camp.places) + 1)["need_gold"].whole();
  if (price == 0) return refuse("已达到最高等级");
  if (!payGold(player, price)) return refuse("元宝不足");
  raise(player, camp.places);
  if (camp.barracks == BARRACKS_MILITIA) return ok(price, "");
  // The item is 15000 plus the troop, so troop 2 brings one of item 15002. The militia has
  // returned before this and gets no token.
  return ok(price, give(player, fmt::format("{}|1", kToken + troopOf(player, camp.barracks))).el(1));
}

Json addTime(Player& player, const Camp& camp) {
  // The row one above the present level holds both the lord's level needed and the price; both
  // conditions are met before the level is raised.
  const Json next = ConfigData::find("lv_barr_upgrade", raised(player, camp.time) + 1);
  if (!next) return refuse("已达到最高等级");
  if (player.profile().level() < next["ulv"].whole()) return refuse("主公等级不足");
  const std::string price = next["need_item"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  raise(player, camp.time);
  return ok(price);
}

// Of the barracks that this argument names.
template <class Act> Command::Answer inCamp(int argument, Act act) {
  // Position and action are captured by value, because the returned function is called long after
  // inCamp has ended.
  return [argument, act](Player& player, const Json& arguments) {
    const Camp* const camp = campOf(arguments.el(argument));
    return camp ? act(player, *camp, arguments) : refuse("没有这座兵营");
  };
}

const Command replies[] = {
    {"getSoldiers2", inCamp(1, [](Player& player, const Camp& camp, const Json&) { return look(player, camp); })},
    {"doSoldierBuy", inCamp(3, [](Player& player, const Camp& camp,
                                  const Json& arguments) { return recruit(player, camp, arguments.el(1).whole(), arguments.el(2).whole()); })},
    {"cancelSoldierWaitTeam",
     inCamp(2, [](Player& player, const Camp& camp, const Json& arguments) { return cancel(player, camp, arguments.el(1).whole()); })},
    {"gainSoldiers", inCamp(1, [](Player& player, const Camp& camp, const Json&) { return collectSoldiers(player, camp); })},
    {"promoteBarrByGold", inCamp(1, [](Player& player, const Camp& camp, const Json&) { return addPlace(player, camp); })},
    {"promoteBarrBuyTm", inCamp(1, [](Player& player, const Camp& camp, const Json&) { return addTime(player, camp); })},
};

}  // namespace

// The militia trains one of the troops, and has room for them together with their own barracks.
int64_t roomForSoldiers(const Player& player, int64_t troop) {
  // Own barracks with room for 1000 and a militia on the same troop with 2000 make 3000. With 800
  // soldiers held, 300 in training and 200 waiting, 1700 more fit.
  if (troop < SoldierType::FOOT || troop > SoldierType::RIDER) return 0;
  const bool isMilitias = player.world["getAllSoldiers"].el(4).whole() == troop;
  const int own = barracksOf(static_cast<int>(troop));
  const int64_t all = roomIn(player, own) + (isMilitias ? roomIn(player, BuildingType::BARRACKS_MILITIA) : 0);
  int64_t taken = held(player, soldierItem(troop));
  for (const Json& job : player.data("getRunningBuilding")) {
    // Jobs are matched by troop and not by barracks, so a militia team training this troop is
    // counted too.
    if (job["troop"].whole() != troop) continue;
    taken += job["count"].whole() + job["ready"].whole();
    for (const Json& team : job["waiting"]) taken += team["soldier_count"].whole();
  }
  // When the militia turns to another troop its room no longer counts here, and those already held
  // can exceed what remains; the answer is then 0 and not negative.
  return std::max<int64_t>(0, all - taken);
}

}  // namespace server
