// The campaign: fights against those who hold a mission, and sweeps of what is won. They cost stamina, but no soldiers.
#include "game/campaign/rules.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "game/player/player_ids.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/commands/battle/fights.h"
#include "server/commands/cabinet/drill_ground.h"
#include "server/commands/city/fields.h"
#include "server/commands/heroes/growth.h"
#include "server/deeds.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

// The first mission of the campaign that he has not won yet; advance moves it on.
int nextMission(const Player& player) { return player.data("getPlayerInfo")["mission"]["umid"].as<int>(); }

int64_t starsOf(const Player& player, int mission) { return rows::find(player.world["missionStars"], "mid", mission)["star"].whole(); }
// Keeps the best result: after 3 stars a later win with 1 leaves 3.
void keepStars(Player& player, int mission, int64_t stars) {
  player.change("missionStars", "mid", mission, [&](Json& row) { row.set("star", std::max(stars, row["star"].whole())); });
}

Json progress(const Player& player) {                      // the stars of chapters, then those of the missions for plans
  Json chapters = Json::array(), plans = Json::array();
  const Json all = player.world["missionStars"];
  // Missions of every kind but Plans are listed with the chapters.
  for (const Json& row : all) (Mission::of(row["mid"].as<int>()).kind() == Mission::Plans ? plans : chapters).add(row);
  return ok(Json::map({{"umid", nextMission(player)}}), chapters, plans);
}

// Nothing unless all of them are his, each once, and serve as they should.
std::vector<int64_t> chosen(const Player& player, const Json& text, bool armyOnly) {
  // Any fault gives an empty list, and an empty choice gives the same, so callers need a single
  // test for both.
  std::vector<int64_t> ids = numbers(text.text());
  const Json all = player.world["heroes"];
  // A hero named twice would fight twice and be taught twice, so a second mention spoils the whole
  // choice.
  const auto fits = [&](int64_t id) {
    const Json hero = rows::find(all, "h_id", id);
    return hero && std::ranges::count(ids, id) == 1 && (!armyOnly || Hero{hero}.duty() == Duty::Army);
  };
  constexpr size_t kPlaces = 4;
  return ids.size() <= kPlaces && std::ranges::all_of(ids, fits) ? ids : std::vector<int64_t>();
}

Json leaderOf(const Mission& mission) { return Json::map({{"t", 0}, {"n", mission.name()}}); }
Troops defenders(const Mission& mission) { return troopsOf(leaderOf(mission), mission.row["monst"].text()); }

// Compares the sums of all heroes, not each by himself. Of 1000 soldiers, 750 left give 3 stars,
// 500 give 2 and 300 give 1. It gives at least 1 even for a defeat, so callers look at "win"
// themselves.
int64_t starsFor(const Json& log) {                        // by how many soldiers still stand
  double before = 0, now = 0;
  const Json heroes = log["hero_info"]["atk_hero"];
  for (const Json& hero : heroes) {
    before += hero["h_blood_before"].real();
    now += hero["h_blood"].real();
  }
  return now >= 0.7 * before ? 3 : now >= 0.4 * before ? 2 : 1;
}

// What a mission brings so often, with what the heroes learn: as much as the lord.
Json gains(Player& player, const Items& reward, const std::vector<int64_t>& heroes, int64_t times = 1, double moreExp = 0) {
  Json all = Json::array();
  for (const Item& item : reward) {
    const bool isExp = item.id == LORD_EXP;
    // Bonuses are added up, not multiplied: 500 twice with a buff of 0.2 and moreExp of 1 become
    // 1000 * 2.2 = 2200. Other items keep the factor 1.
    const double more = isExp ? 1 + ownBuffRate(player, USER_BUFF_TYPE::PVE_EXP_ADD) + moreExp : 1;
    // The cast cuts off fractions.
    const Json given = give(player, itemText(item.id, static_cast<int64_t>(static_cast<double>(item.count * times) * more)));
    for (const Json& each : given) all.add(each);
    // The heroes learn from the plain amount, 1000 in that case, without the lord's bonuses; their
    // seats in the drill ground are added by drilled.
    for (const int64_t hero : isExp ? heroes : std::vector<int64_t>()) all.add(teach(player, hero, drilled(player, hero, item.count * times)));
  }
  return all;
}

// What activities add: twice the lord's experience at the end of a chapter, and finds.
double moreExp(const Player& player, const Mission& mission) {
  // The result is a share on top, so 1 doubles the experience and 0 leaves it as it is.
  constexpr int64_t kTwice = 119;
  return mission.isLast() && activityOf(player, kTwice) ? 1 : 0;
}
Json finds(Player& player, int64_t times, bool isSweep) {
  constexpr int64_t kOrders = 136, kBooks = 199;
  constexpr int kChance = 15;                              // percent, of an order to march in a second
  std::string all;
  int orders = 0;
  // Each fight has its own roll, so a sweep of 10 may find anything from 0 to 10 orders. Without
  // the activity the loop ends at once.
  for (int64_t time = 0; activityOf(player, kOrders) && time < times; ++time) orders += roll(1, 100) <= kChance ? 1 : 0;
  if (orders) all = fmt::format("11015|{}", orders);
  // Sweeps alone bring these, without luck: 2 for each time.
  if (isSweep && activityOf(player, kBooks)) addField(all, fmt::format("7001|{}", 2 * times));
  return give(player, all);
}
void add(Json& all, const Json& more) {
  for (const Json& each : more) all.add(each);
}

// The next mission is his, and with it the fields that this one opens.
void advance(Player& player, const Mission& won) {
  // Call it for a first win of a main mission alone. After a repeated one it would set the lord
  // back to an earlier mission.
  player.set("getPlayerInfo", "mission", Json::map({{"umid", won.id() + 1}}));
  Json opened = Json::array();
  // Picks the fields whose unlocking row names exactly this mission; those opened earlier are not
  // announced again.
  for (const Json& field : fields(player))
    if (ConfigData::find("building_unlock", field["building_type"].whole(), field["building_pos"].whole())["mission_id"].whole() == won.id())
      opened.add(field);
  if (opened.size()) player.push(EventName::PUSH_BUILDING_OPEN_PVE, opened);
}

// Fights one mission of the kind that the command stands for. All refusals come before the fight,
// and the stamina is taken last of the checks, so a refused attack costs nothing while a lost one
// does.
Json attack(Player& player, const Json& arguments, Mission::Kind kind) {
  const Mission mission = Mission::of(arguments.el(1).as<int>());
  const std::vector<int64_t> heroes = chosen(player, arguments.el(2), true);
  const int next = nextMission(player);
  if (!mission || mission.kind() != kind || !mission.canFight(next)) return refuse("需先通过上一关");
  if (heroes.empty()) return refuse("请选择武将");
  if (!pay(player, itemText(STAMINA, mission.stamina()))) return refuse("体力不足");

  // The same number goes into the fight and names its log in keepFight.
  const int64_t number = nextFight(player);
  Json log = fight("pve", troopsOf(player, heroes), defenders(mission), number);
  keepFight(player, number, log);
  // Must be settled before the stars are kept and the next mission is set, as both change what it
  // reads. A main mission is new if it is the next one, any other if no stars are kept for it.
  const bool won = log["win"].flag(), isFirst = kind == Mission::Main ? mission.id() == next : starsOf(player, mission.id()) == 0;
  const int64_t stars = won ? starsFor(log) : 0;
  if (won) {
    did(player, Deed::WonMission, mission.id());
    // A first win brings its own reward and no doubling by the activity; later wins may be
    // doubled.
    Json brought = gains(player, mission.reward(isFirst), heroes, 1, isFirst ? 0 : moreExp(player, mission));
    add(brought, finds(player, 1, false));
    log.set("rob_info", brought);
    // Other missions show their stars in the answer, but these are not stored.
    if (mission.isLast() || kind == Mission::Plans) keepStars(player, mission.id(), stars);
    if (kind == Mission::Main && isFirst) advance(player, mission);
  } else {
    constexpr int64_t kLesson = 10;                        // a tenth of what the lord would have learned
    // The lesson is the reward of a repeated win, stripped down to experience. Of 250 a tenth is
    // 25; of 4 it would be 0 and is raised to 1.
    Items lesson = mission.reward(false);
    std::erase_if(lesson, [](const Item& item) { return item.id != LORD_EXP; });
    for (Item& item : lesson) item.count = std::max<int64_t>(1, item.count / kLesson);
    log.set("rob_info", gains(player, lesson, heroes));
  }
  // After a defeat this is 0, since starsFor was not asked.
  log.set("star", stars);
  return ok(log);
}

// Sweeps are for the ends of chapters and for plans, and not for the mission that is still to be
// won.
bool maySweep(const Player& player, const Mission& mission) {
  if (!(mission.isLast() || mission.kind() == Mission::Plans) || !mission.canFight(nextMission(player)) || mission.id() == nextMission(player))
    return false;
  // This way past the full stars holds for ends of chapters; for the rest the stars decide.
  const bool byVip = mission.isLast() && ConfigData::find("vip", player.profile().vip())["swap_mission"].whole() == 1;
  return byVip || starsOf(player, mission.id()) == kMostStars;
}

Json sweep(Player& player, const Json& arguments, Mission::Kind kind) {
  const Mission mission = Mission::of(arguments.el(1).as<int>());
  // Unlike in attack, heroes of any duty may take part.
  const std::vector<int64_t> heroes = chosen(player, arguments.el(2), false);
  const int64_t times = arguments.el(3).whole();
  if (!mission || mission.kind() != kind || !maySweep(player, mission)) return refuse("尚未开启扫荡");
  if (heroes.empty()) return refuse("请选择武将");
  // The number of sweeps is held to what his stamina allows, which is why the payment below is not
  // tested.
  if (times < 1 || times > mission.sweeps(held(player, STAMINA))) return refuse("体力不足");
  pay(player, itemText(STAMINA, times * mission.sweepStamina()));

  // The fight against nobody supplies the log that clients expect the gains in. It is not handed
  // to keepFight.
  Json log = fight("pve", troopsOf(player, heroes), Troops{leaderOf(mission), Json::array()}, 0);     // nobody withstands him
  log.set("mid", mission.id());
  did(player, Deed::WonMission, mission.id(), times);
  // A main mission is paid in one sum for all times, with the finds added behind it.
  if (kind == Mission::Main) {
    Json brought = gains(player, mission.reward(false), heroes, times, moreExp(player, mission));
    add(brought, finds(player, times, true));
    log.set("rob_info", brought);
    return ok(log);
  }
  // Each fight for plans is told by itself, what the heroes have learned together.
  Json each = Json::array(), learned = Json::array();
  // Given one by one, so that the client can show what each time brought; finds is therefore asked
  // for a single time in each round.
  for (int64_t time = 0; time < times; ++time) {
    Json brought = Json::array();
    add(brought, give(player, mission.row["m_get"]));
    add(brought, finds(player, 1, true));
    each.add(brought);
  }
  // The heroes are taught once with the total: 3 sweeps at 40 are 120 before drilled adds their
  // seats.
  for (const Item& item : mission.reward(false))
    if (item.id == LORD_EXP)
      for (const int64_t hero : heroes) learned.add(teach(player, hero, drilled(player, hero, item.count * times)));
  log.set("respieceinfo", each);
  log.set("heroinfo", learned);
  return ok(log);
}

// ---- Who has won a mission before, and how

Json recordOf(const Player& player, const Mission& mission, int64_t uid) {      // with what it brought him and his heroes
  // The fight is fought anew for each request, with the troops of that person and his uid as its
  // number. The rewards are described but not given to anybody.
  Json log = fight("pve", troopsOf(person(player, uid)), defenders(mission), uid), brought = rewardList(mission.reward(true));
  const int64_t learned = rows::find(brought, "itemid", LORD_EXP)["count"].whole();
  for (const Json& hero : log["hero_info"]["atk_hero"]) {
    // The level before and after is the same, because nobody really learns from a record.
    const Json gain = Json::map({{"h_id", hero["h_id"]}, {"blv", hero["h_lv"]}, {"alv", hero["h_lv"]}, {"aexp", learned}, {"exp", learned}});
    brought.add(Json::map({{"itemid", HERO_EXP}, {"count", gain}}));
  }
  log.set("rob_info", brought);
  log.set("star", starsFor(log));
  return log;
}

// Mission 12 and uid 345 make 12 * 10000 + 345 = 120345. Dividing gives 12 back and the remainder
// gives 345, as getMissionChapterPassRecord does it.
constexpr int64_t kApart = 10000;                          // the number of a record: so many of the mission, and whose it is
Json winners(const Player& player, const Mission& mission) {
  constexpr int64_t kMost = 2;
  Json all = Json::array(), others = people(player);
  // Goes from the last place upwards and stops after two winners. Each step costs a whole fight,
  // so the order and the limit matter. An empty mission ends the loop at once.
  for (int64_t place = others.size(); mission && place > 0 && all.size() < kMost; --place) {          // the weakest who could do it
    const Json other = others.el(place), log = recordOf(player, mission, other["uid"].whole());
    if (!log["win"].flag()) continue;
    Json row = other, heroes = Json::array();
    for (const Json& hero : log["hero_info"]["atk_hero"]) heroes.add(Json::map({{"qua", hero["qua"]}, {"headIcon", hero["headIcon"]}}));
    // The heroes travel as written text inside the row, not as a list.
    row.set("hero_data", heroes.write());
    row.set("logid", mission.id() * kApart + other["uid"].whole() % kApart);
    all.add(row);
  }
  return all;
}

Json keptHeroes(const Player& player) {                    // who learns from sweeps: his choice, at first his army
  Json list = Json::array(), all = player.world["heroes"];
  // The stored text is read again at each request, so heroes who are gone since then simply drop
  // out below.
  const std::vector<int64_t> learners = numbers(player.world["learners"].text());
  for (const int64_t id : learners.empty() ? idsOn(player, Duty::Army) : learners)
    if (const Json hero = rows::find(all, "h_id", id)) list.add(heroRecord(player, hero));
  return list;
}

const Command replies[] = {
    {"getMissionInfo", [](Player& player, const Json&) { return progress(player); }},
    {"atkMission", [](Player& player, const Json& arguments) { return attack(player, arguments, Mission::Main); }},
    {"atkMissionWeaponPiece", [](Player& player, const Json& arguments) { return attack(player, arguments, Mission::Artifact); }},
    {"atkMissionResPiece", [](Player& player, const Json& arguments) { return attack(player, arguments, Mission::Plans); }},
    {"swapMission", [](Player& player, const Json& arguments) { return sweep(player, arguments, Mission::Main); }},
    {"swapMissionResPiece", [](Player& player, const Json& arguments) { return sweep(player, arguments, Mission::Plans); }},
    {"getMissionSwapHeroes", [](Player& player, const Json&) { return ok(keptHeroes(player)); }},
    {"saveMissionSwapHeroes",
     [](Player& player, const Json& arguments) {
       // The text is stored as it came, so it has to pass chosen first; a wrong choice leaves the
       // old one in place.
       if (chosen(player, arguments.el(1), false).empty()) return refuse("请选择武将");
       player.world.set("learners", arguments.el(1).text());
       return ok();
     }},
    {"getMissionChapterPassRank", [](Player& player, const Json& arguments) { return ok(winners(player, Mission::of(arguments.el(1).as<int>()))); }},
    {"getMissionChapterPassRecord",
     [](Player& player, const Json& arguments) {
       const int64_t number = arguments.el(1).whole();
       // The number is taken apart again here. If its mission does not exist, the record is
       // refused before any fight.
       const Mission mission = Mission::of(static_cast<int>(number / kApart));
       return mission ? ok(recordOf(player, mission, number % kApart).write()) : refuse("战报已失效");
     }},
};

}  // namespace
}  // namespace server
