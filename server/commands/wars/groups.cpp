// Wars that several armies fight together: who begins them, and who joins. Others may come until they are fought.
#include <set>

#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/march/war_level.h"
#include "game/net/pushes.h"
#include "game/state/offices.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/march/raids.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/battles.h"
#include "server/commands/wars/conquests.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/game_time.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr Event kNewWar = EventName::PUSH_STATE_BATTLE;
constexpr const char* kTooYoung = "45级以上的主公可以参加国战。";

War open(Player& player, const Land& land, BATTLE_TYPE::Id kind, int64_t lord, int64_t state, int64_t seconds) {
  const int64_t id = player.world["lastWar"].whole() + 1;
  player.world.set("lastWar", id);
  const Json other = person(player, lord);
  const War war{Json::map({{"gtid", id},
                           {"g_type", kind},
                           {"uid", lord},
                           {"state", state},
                           {"atk_state", state},
                           {"def_uid", land.type() == LandType::CASTLE ? land.row["uid"] : Json()},
                           {"is_played", land.type() == LandType::CASTLE && server::lord(player, land.row["uid"].whole()) ? 1 : 0},
                           {"aim_state", land.state()},
                           {"def_state", land.state()},
                           {"ori_pos", (other ? other : player.data("getPlayerInfo"))["castle_id"]},
                           {"aim_pos", land.castleId()},
                           {"create_ts", player.now()},
                           {"end_ts", player.now() + seconds},
                           {"land_type", land.type()},
                           {"land_lv", land.row["land_lv"]},
                           {"new_inner_castle", land.row["new_inner_castle_lv"]},
                           {"castle_name", land.row["castle_name"]}})};
  keepWar(player, war);
  awaitBattle(player, war);
  return callLords(player, war);
}

void muster(Player& player, const Army& army) {
  const int64_t left = army.row["until"].whole() - player.now();
  if (left > 0)
    stay(player, army, left + 1);
  else
    turnHome(player, army);
}
const Errand stateWar{"stateWar", {.duty = HERO_STATU::IN_NW, .out = "group", .there = "group", .arrives = muster}};
const Errand cityWar{"cityWar", {.duty = HERO_STATU::IN_NW, .out = "group_player", .there = "group_player", .arrives = muster}};
const Errand snowmanHunt{"snowmanHunt", {.duty = HERO_STATU::IN_NW, .out = "group_act", .there = "group_act", .arrives = muster}};

const char* errandOf(BATTLE_TYPE::Id kind) {
  switch (kind) {
    case BATTLE_TYPE::CITY_WAR: return "cityWar";
    case BATTLE_TYPE::ATK_ACT: return "snowmanHunt";
    default: return "stateWar";
  }
}

Json join(Player& player, const War& war, const std::string& heroes, Side side) {         // whyNot() has let them go
  const bool attacks = side == Side::Attackers;
  if (!war || war.end() <= player.now()) return refuse("战斗已经开始");
  const bool isOfHisState = war.state() == player.profile().state();
  if (attacks != isOfHisState) return refuse(attacks ? "无法攻击此城" : "只能驻防本国城池");         // on both sides he would always win
  const BATTLE_TYPE::Id kind = war.kind();
  if (kind == BATTLE_TYPE::NATION_WAR && player.profile().level() < kWarLevel) return refuse(kTooYoung);
  const int64_t march = marchSeconds(player, war.aim(), war.landType());
  if (kind == BATTLE_TYPE::AREA_WAR) {                     // the others ask for no food
    const std::string food = marchFood(player, heroes, march);
    if (!pay(player, food)) return tooPoor(player, food);
    tellStores(player);
  }
  if (attacks && kind != BATTLE_TYPE::ATK_ACT && player.data("getPlayerInfo")["protect_ts"].whole() > 0) {
    player.set("getPlayerInfo", "protect_ts", 0);
    player.everybody->push(kLandsChanged);                 // others see that his shield is gone
  }
  setOut(player, errandOf(kind),
         Json::map({{"heroes", heroes}, {"aim", war.aim()}, {"group", war.id()}, {"until", war.end()}, {"defends", attacks ? 0 : 1}}), march);
  const auto [keeper, own] = keptBy(player, war);
  callLords(keeper, own);
  return ok();
}

Json sendTo(Player& player, const Json& arguments, Side side) {           // the war, and the heroes
  const std::string heroes = arguments.el(2).text();
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  return join(player, warWith(player, arguments.el(1)), heroes, side);
}

void announce(Player& player, const War& war) {
  eachLord(player, war, [](const Player& lord, const War& his) {
    lord.push(kNewWar, Json::map({{"gtid", his.id()}}).write());
    lord.push(kLandsChanged);
  });
}

War warOfState(const Player& player, const Json& castleId) {   // that his has begun for it
  std::vector<War> wars = warsOf(player);
  std::erase_if(wars, [&](const War& war) { return war.state() != player.profile().state(); });
  return warFor(wars, castleId);
}

int64_t untilFight(const Player& player, const Json& castleId, int landType) {   // at least until the army of who begins it can be there
  constexpr int64_t kMuster = 300, kToChoose = 120;
  return std::max(kMuster, marchSeconds(player, castleId, landType) + kToChoose);
}

Json beginStateWar(Player& player, const Json& castleId) {
  if (player.profile().level() < kWarLevel) return refuse(kTooYoung);
  const Land town = landAt(player, castleId);
  const int state = player.profile().state();
  if (isGuarded(town)) return refuse("国都受禁卫保护，无法攻打");
  if (!isTown(town) && !tyrantHolds(player, town.spot())) return refuse("目标已消失");
  if (state == 0 || town.state() == state) return refuse("无法攻打本国城池");
  if (town.isProtected()) return refuse("对方处于保护中");
  if (warFor(ownWars(player), town.castleId()) || warOfState(player, town.castleId())) return refuse("本国已对此地发起国战");
  const War war = open(player, town, BATTLE_TYPE::NATION_WAR, player.uid, state, untilFight(player, castleId, town.type()));
  announce(player, war);
  return ok(war.id());
}

// For a field of the centre, which whoever wins adds to his state.
Json beginLandWar(Player& player, const Json& castleId) {
  const Spot spot = placeNamed(castleId);
  const Realm realm{player};
  const Land field{realm.at(spot) ? realm.at(spot) : realm.openField(spot)};
  const bool isDisputed = isInSeason(player) && spot.isCentral() && !warFor(ownWars(player), field.castleId());
  if (!field.row || !isDisputed || field.owner() == player.profile().state()) return refuse("无法对此地发起掠地");
  if (field.isProtected()) return refuse("对方处于保护中");
  for (const War& war : warsOf(player))                    // a friend has begun it: he joins him
    if (war.kind() == BATTLE_TYPE::AREA_WAR && war.aim().whole() == castleId.whole() && war.state() == player.profile().state()) return ok(war.id());
  const War war = open(player, field, BATTLE_TYPE::AREA_WAR, player.uid, player.profile().state(), untilFight(player, castleId, field.type()));
  player.everybody->push(kLandsChanged);
  return ok(war.id());
}

Json rebateOf(const Player& player) {                      // some a day cost officials less
  Json rebate = player.data("getChiefAtkUserGroupTiliCostInfo");
  rebate.set("cut_tili", ofOffice(kSavedStamina, player.profile().post()));
  rebate.set("use_count", doneToday(player, "cityWars"));
  return rebate;
}

// The sooner it is fought, the cheaper; orders for city wars go before stamina.
Json beginCityWar(Player& player, const Json& arguments) {
  struct Way {
    int64_t stamina, near, far;                            // seconds that others have, for marches below and above five minutes
  };
  constexpr Way kWays[] = {{5, 0, 0}, {10, 300, 0}, {20, 600, 300}};
  constexpr int64_t kFiveMinutes = 300, kOrder = 11021, kForOne = 5;
  const Land land = landAt(player, arguments.el(1));
  const std::string heroes = arguments.el(2).text();
  if (land.type() != LandType::CASTLE || land.state() == player.profile().state()) return refuse("无法攻击此城");
  if (land.isProtected()) return refuse("对方处于保护中");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const Way& way = kWays[std::clamp<int64_t>(arguments.el(3).whole(), 1, std::ssize(kWays)) - 1];
  const Json rebate = rebateOf(player);
  const bool isCheaper = rebate["use_count"].whole() < rebate["max_count"].whole();
  const int64_t stamina = std::max<int64_t>(0, way.stamina - (isCheaper ? rebate["cut_tili"].whole() : 0)),
                orders = (stamina + kForOne - 1) / kForOne;
  const bool byOrder = orders > 0 && held(player, kOrder) >= orders;
  const std::string price = byOrder ? itemText(kOrder, orders) : itemText(STAMINA, stamina);
  if (!pay(player, price)) return refuse("体力不足");
  countToday(player, "cityWars");
  const int64_t march = marchSeconds(player, arguments.el(1), land.type());
  const War war =
      open(player, land, BATTLE_TYPE::CITY_WAR, player.uid, player.profile().state(), march + (march <= kFiveMinutes ? way.near : way.far) + 1);
  join(player, war, heroes, Side::Attackers);
  if (Player* const attacked = lord(player, war.attacked()))
    expectAttack(*attacked, sharedNumber(player, war.id()), player.data("getPlayerInfo"), war.end());
  player.everybody->push(kLandsChanged);
  return ok(war.id(), byOrder ? 0 : stamina, byOrder ? price : "");
}

// Three lords of one state are needed: others of his come while his army is on its way.
Json huntSnowman(Player& player, const Json& arguments) {
  constexpr int64_t kMuster = 300;
  const Land snowman = landAt(player, arguments.el(1));
  const std::string heroes = arguments.el(2).text();
  if (snowman.type() != LandType::SNOWMAN) return refuse("目标已消失");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const War known = warOfState(player, snowman.castleId());
  const int64_t seconds = marchSeconds(player, snowman.castleId(), snowman.type()) + kMuster;
  return join(player, known ? known : open(player, snowman, BATTLE_TYPE::ATK_ACT, player.uid, player.profile().state(), seconds), heroes,
              Side::Attackers);
}

Json huntersOf(Player& player, const Json& castleId) {     // how many lords, and how many it takes
  constexpr int64_t kNeeded = 3;
  const War war = warOfState(player, castleId);
  return ok(war ? std::min(kNeeded, 1 + lordsWith(player, war)) : 0, kNeeded);
}

Json leaveWar(Player& player, const Json& arguments) {
  const War war = warWith(player, arguments.el(1));
  if (war.kind() == BATTLE_TYPE::CITY_WAR && war.lord() == player.uid) return Json::array({2, war.id()});
  for (const Army& army : armies(player))
    if (army.id() == arguments.el(2).whole() && !army.isReturning()) {
      turnHome(player, army);
      return ok();
    }
  return refuse("武将正在返回");
}

// Others fight whether or not he takes part: each hour a state for a town near him, and a lord for a castle.
std::optional<Land> someNear(Player& player, const std::function<bool(const Land&)>& fits) {
  constexpr int kNear = 40;                                // fields
  const Spot home = player.home();
  std::vector<Land> found;
  for (const Json& place : Realm{player}.places())
    if (const Land land{place}; land.spot().fieldsTo(home) < kNear && !land.isProtected() && fits(land)) found.push_back(land);
  return found.empty() ? std::nullopt : std::optional(found[static_cast<size_t>(roll(0, static_cast<int>(found.size()) - 1))]);
}

constexpr int64_t kLongMuster = 1200;                      // so that he has time to come

void attackTown(Player& player) {
  const std::vector<War> wars = warsOf(player);
  const std::optional<Land> town = someNear(player, [&](const Land& land) { return isTown(land) && !warFor(wars, land.castleId()); });
  if (!town) return;
  const int64_t own = player.profile().state(), attacker = town->state() == own ? own % 3 + 1 : own;
  announce(player, open(player, *town, BATTLE_TYPE::NATION_WAR, 0, attacker, kLongMuster));
}

void attackCastle(Player& player) {
  const std::vector<War> wars = warsOf(player);
  const auto isOthers = [&](const Land& land) { return static_cast<bool>(rows::find(people(player), "uid", land.row["uid"].whole())); };
  const std::optional<Land> castle =
      someNear(player, [&](const Land& land) { return land.type() == LandType::CASTLE && isOthers(land) && !warFor(wars, land.castleId()); });
  if (!castle) return;
  const std::set<int64_t> busy = lordsAtWar(player);
  const auto isEnemy = [&](const Land& land) {
    return land.type() == LandType::CASTLE && isOthers(land) && land.state() != castle->state() && !busy.contains(land.row["uid"].whole());
  };
  const std::optional<Land> enemy = someNear(player, isEnemy);
  if (!enemy) return;
  open(player, *castle, BATTLE_TYPE::CITY_WAR, enemy->row["uid"].whole(), enemy->state(), kLongMuster);
  player.everybody->push(kLandsChanged);
}

const Later quarrel{"statesQuarrel", [](Player& player, const Json&) {
                      constexpr int64_t kPause = 3600, kSoon = 180;         // kSoon: after he comes back, or short visits would see no war
                      const int64_t now = gameTime();
                      const bool wasAway = player.now() < now - kPause;
                      quarrel.at(player, now + (wasAway ? kSoon : kPause));
                      if (wasAway) return;
                      winBack(player);
                      attackTown(player);
                      attackCastle(player);
                    }};

Json warsAt(Player& player, const Json& castleId) {
  Json all = Json::array();
  for (const War& war : warsOf(player))
    if (war.aim().whole() == castleId.whole()) all.add(withForces(player, war));
  return ok(all);
}

Json stateWars(const Player& player) {
  Json all = Json::array();
  for (const War& war : warsOf(player))
    if (war.kind() == BATTLE_TYPE::NATION_WAR) all.add(war.row);
  return all;
}

Json centralWars(Player& player) {                         // they come with the forces of both sides
  Json all = Json::array();
  for (Json war : stateWars(player)) {
    const Json known = withForces(player, {war});
    war.set("atknum", known["atk_blood"]);
    war.set("defnum", known["def_blood"]);
    for (const char* force : {"atk_force", "def_force"}) war.set(force, known[force]);
    all.add(war);
  }
  return ok(all);
}

const Command replies[] = {
    {"getAllGroups", [](Player& player, const Json&) { return ok(stateWars(player)); }},
    {"createAtkUserAct193Group", huntSnowman},
    {"getAct193GroupInfo", [](Player& player, const Json& arguments) { return huntersOf(player, arguments.el(1)); }},
    {"getAllCenterGroups", [](Player& player, const Json&) { return centralWars(player); }},
    {"getGroupsByGtid", [](Player& player, const Json& arguments) { return ok(warWith(player, arguments.el(1)).row); }},
    {"getGroupInfoDetailByPos", [](Player& player, const Json& arguments) { return warsAt(player, arguments.el(1)); }},
    {"getGroupInfoDetail",
     [](Player& player, const Json& arguments) {
       const War war = warWith(player, arguments.el(1));
       if (!war) return refuse("战斗已经结束");
       const auto [keeper, own] = keptBy(player, war);
       return ok(Json::map({{"atk_heros", sideOf(keeper, own, Side::Attackers).heroes}, {"def_heros", sideOf(keeper, own, Side::Defenders).heroes}}));
     }},
    {"createAtkGroup", [](Player& player, const Json& arguments) { return beginStateWar(player, arguments.el(1)); }},
    {"createAreaBattle", [](Player& player, const Json& arguments) { return beginLandWar(player, arguments.el(1)); }},
    {"createAtkUserGroup", beginCityWar},
    {"getChiefAtkUserGroupTiliCostInfo", [](Player& player, const Json&) { return ok(rebateOf(player)); }},
    {"addHeroToAreaBattle",                                // 1 attacks, 2 defends
     [](Player& player, const Json& arguments) {
       return sendTo(player, arguments, arguments.el(3).whole() == 1 ? Side::Attackers : Side::Defenders);
     }},
    {"addToGroup", [](Player& player, const Json& arguments) { return sendTo(player, arguments, Side::Attackers); }},
    {"addToDefGroup", [](Player& player, const Json& arguments) { return sendTo(player, arguments, Side::Defenders); }},
    {"leaveGroupHeros", leaveWar},
    {"delGroup",
     [](Player& player, const Json& arguments) {
       const War war = warWith(player, arguments.el(1));
       if (war.kind() != BATTLE_TYPE::CITY_WAR || war.lord() != player.uid) return refuse("战斗已经结束");   // those of a state go on
       endWar(player, war);
       return ok();
     }},
};

}  // namespace

}  // namespace server
