// Wars that several armies fight together: states for a town, players for a castle or against a snowman. Others may come until it begins.
#include "server/commands/wars/groups.h"

#include <set>

#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/state/offices.h"
#include "server/clock.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/march/attacks.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/conquests.h"
#include "server/commands/world/changes.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/game_time.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/tasks.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kWars = "groups";
constexpr int kNewWar = 27;                                // push

Json ownWars(const Player& player) { return player.world[kWars] ? player.world[kWars] : Json::array(); }
std::vector<Player*> fellowPlayers(const Player& player) {    // lords of other accounts, in the same world
  std::vector<Player*> all = lords(player);
  std::erase_if(all, [&](const Player* each) { return isInSeason(*each) != isInSeason(player); });
  return all;
}

// Each war is fought for all to see. It is kept by one player, who reckons it; the others find it under a number of its own.
Json asShared(const Player& owner, Json war) {
  war.set("gtid", sharedNumber(owner, war["gtid"].whole()));
  return war;
}
struct Kept {
  Player& owner;
  Json war{};
};
Kept keptBy(Player& player, Json war) {
  const auto [owner, number] = sharedBy(player, war["gtid"].whole());
  if (owner) war.set("gtid", number);
  return {owner ? *owner : player, war};
}

}  // namespace

BATTLE_TYPE::Id kindOf(const Json& war) { return war["g_type"].as<BATTLE_TYPE::Id>(); }

Json warsOf(const Player& player) {
  Json all = ownWars(player);
  for (const Player* other : fellowPlayers(player))
    for (const Json& war : ownWars(*other)) all.add(asShared(*other, war));
  return all;
}

void joinWars(Player& player) {
  const auto isKnown = [&](const Json& war) {
    return std::ranges::any_of(fellowPlayers(player), [&](const Player* other) {
      return static_cast<bool>(rows::find(ownWars(*other), "aim_pos", war["aim_pos"].whole()));
    });
  };
  Json rest = Json::array();
  for (const Json& war : ownWars(player))
    if (!isKnown(war)) rest.add(war);
  if (rest.size() < ownWars(player).size()) player.world.set(kWars, rest);
}

namespace {

Json warWith(const Player& player, const Json& id) { return rows::find(warsOf(player), "gtid", id.whole()); }
Land landOf(Player& player, const Json& war) { return {Realm{player}.at(Spot::of(war["aim_pos"]))}; }
Json ownState(const Player& player) { return player.data("getPlayerInfo")["ustate"]; }

// ---- Who fights

enum class Side { Attackers, Defenders };

// Whoever keeps watch there defends it, too; in the castle of somebody who is played he belongs to the garrison.
bool serves(const Json& army, const Json& war, Side side) {
  const bool defends = side == Side::Defenders;
  if (army["errand"].text() == "help") return defends && !war["is_played"].flag() && army["aim"].whole() == war["aim_pos"].whole();
  return army["group"].whole() == war["gtid"].whole() && army["defends"].flag() == defends;
}

// What is due of another account may not have been worked off yet.
bool hasArrived(const Player& player, const Json& army, const Json& war) {
  return isThere(army) || (isOnItsWay(army) && army["end"].whole() <= std::min(player.now(), war["end_ts"].whole()));
}

Troops ownTroops(const Player& player, const Json& war, Side side) {
  std::vector<int64_t> heroes;
  for (const Json& army : armies(player))
    if (serves(army, war, side) && hasArrived(player, army, war))
      for (const int64_t hero : numbers(army["heroes"].text())) heroes.push_back(hero);
  return troopsOf(player, heroes);
}

// While a state gathers for a town, one lord after the other comes with his heroes. Whoever holds it hears of it a little later.
int64_t lordsWith(const Player& player, const Json& war) {
  constexpr int64_t kPause = 60, kMost = 5;                // seconds between them
  return std::min(kMost, 1 + (player.now() - war["create_ts"].whole()) / kPause);
}
Troops fellows(const Player& player, const Json& war, Side side) {
  constexpr int64_t kOften = 8;                            // the strongest come to one war in so many, to others those behind them
  const Json state = war[side == Side::Attackers ? "state" : "def_state"];
  const int64_t before = kindOf(war) == BATTLE_TYPE::NATION_WAR ? war["gtid"].whole() % kOften : 0,
                come = lordsWith(player, war) - (side == Side::Attackers ? 0 : 1);
  Troops all{.heroes = Json::array()};
  int64_t place = 0;                                       // in his state, the strongest first
  for (const Json& who : people(player)) {
    if (who["ustate"] != state) continue;
    ++place;
    if (place <= before || place > before + come) continue;
    const Troops his = troopsOf(who);
    if (place == before + 1) all.leader = his.leader;
    for (const Json& hero : his.heroes) all.heroes.add(hero);
  }
  return all;
}

std::vector<Player*> alliesIn(const Player& owner, const Json& war, Side side) {
  std::vector<Player*> all = fellowPlayers(owner);
  std::erase_if(all, [&](const Player* each) { return ownTroops(*each, asShared(owner, war), side).heroes.size() == 0; });
  return all;
}

Troops holdersOf(Player& player, const Json& war) {        // the guards of a town stand before the lords of its state
  const Land land = landOf(player, war);
  Troops all = defendersOf(player, land);
  if (takesLord(land) && kindOf(war) == BATTLE_TYPE::NATION_WAR)
    for (const Json& hero : fellows(player, war, Side::Defenders).heroes) all.heroes.add(hero);
  return all;
}

Troops sideOf(Player& player, const Json& war, Side side) {   // his own heroes stand before the others
  Troops own = ownTroops(player, war, side), others{.heroes = Json::array()};
  for (const Player* ally : alliesIn(player, war, side)) {
    const Troops his = ownTroops(*ally, asShared(player, war), side);
    if (own.heroes.size() == 0)
      own = his;
    else
      for (const Json& hero : his.heroes) own.heroes.add(hero);
  }
  if (side == Side::Defenders)
    others = holdersOf(player, war);
  else if (const Json lord = person(player, war["uid"].whole()))
    others = troopsOf(lord);
  else if (kindOf(war) != BATTLE_TYPE::CITY_WAR)
    others = fellows(player, war, side);
  if (own.heroes.size() == 0) return others;
  for (const Json& hero : others.heroes) own.heroes.add(hero);
  return own;
}

}  // namespace

int64_t soldiersOf(const Json& heroes) {
  int64_t all = 0;
  for (const Json& hero : heroes) all += hero["h_blood"].whole();
  return all;
}

Json attackerOf(const Player& player, const Json& war) {   // the lord who has begun it, or one of the state
  if (const Json lord = person(player, war["uid"].whole())) return lord;
  const bool isOwn = war["state"] == ownState(player);
  return isOwn ? player.data("getPlayerInfo") : rows::find(people(player), "ustate", war["state"].whole());
}

Json withForces(Player& player, Json war) {
  const Kept kept = keptBy(player, war);
  war.set("atk_blood", soldiersOf(sideOf(kept.owner, kept.war, Side::Attackers).heroes));
  war.set("def_blood", soldiersOf(sideOf(kept.owner, kept.war, Side::Defenders).heroes));
  return war;
}

namespace {

// Archers, riders and foot together make a snowman bare his weak spot.
Troops bared(Troops camp, const Land& land, const Troops& hunters) {
  constexpr int64_t kTroops = 3, kWeaker = 2;
  std::set<int64_t> troops;
  for (const Json& hero : hunters.heroes) troops.insert(hero["h_military"].whole());
  if (land.type() != LandType::SNOWMAN || std::ssize(troops) < kTroops) return camp;
  Json heroes = Json::array();
  for (Json hero : camp.heroes) {
    hero.set("h_def", hero["h_def"].whole() / kWeaker);
    heroes.add(hero);
  }
  camp.heroes = heroes;
  return camp;
}

// ---- Its end

// His own lord, who keeps it, and those of other accounts, each with the number under which he knows it.
void eachLord(Player& player, const Json& war, const std::function<void(Player& lord, int64_t group)>& act) {
  act(player, war["gtid"].whole());
  for (Player* const ally : fellowPlayers(player)) act(*ally, sharedNumber(player, war["gtid"].whole()));
}

void close(Player& player, const Json& war) {              // whoever is there or on his way turns back
  if (Player* const attacked = lord(player, war["def_uid"].whole())) endAttack(*attacked, sharedNumber(player, war["gtid"].whole()));
  Json all = ownWars(player);
  rows::remove(all, "gtid", war["gtid"].whole());
  player.world.set(kWars, all);
  eachLord(player, war, [](Player& lord, int64_t group) {
    for (const Json& army : armies(lord))
      if (army["group"].whole() == group && !isReturning(army)) turnHome(lord, army);
  });
}

void tellAllGone(Player& player, const Json& war) {
  eachLord(player, war, [&war](Player& lord, int64_t group) {
    if (rows::find(armies(lord), "group", group)) tellGone(lord, war["aim_pos"]);
  });
}

void tellTheLate(Player& player, const Json& war) {        // who were still on their way
  eachLord(player, war, [&war](Player& lord, int64_t group) {
    for (const Json& army : armies(lord))
      if (army["group"].whole() == group && isOnItsWay(army) && !hasArrived(lord, army, war)) return tellLate(lord, war["aim_pos"]);
  });
}

// What the fight was for one who has taken part.
void takePart(Player& one, const Player& owner, const Json& war, const Land& land, Json log, int64_t number) {
  const bool won = log["win"].flag();
  const Json more = takeHome(one, log);
  keepFight(one, number, log);
  const Land place = land.row ? land : Land{Realm{one}.openField(Spot::of(war["aim_pos"]))};
  sendReport(one, {partyOf(attackerOf(owner, war)), partyOf(one, place), number, won, kindOf(war), more});
}
void countPart(Player& ally, const Json& war, const Land& land, bool won, Side side) {  // a lord of another account has helped
  if (kindOf(war) != BATTLE_TYPE::CITY_WAR && won == (side == Side::Attackers)) did(ally, Deed::WonStateWar);
  if (won && side == Side::Attackers && isTown(land)) {
    did(ally, Deed::BeatTown, levelAsTown(land));
    did(ally, Deed::TookTown, levelAsTown(land));
  }
}

bool isGone(const Json& war, const Land& land) {           // also when the castle has moved
  if (kindOf(war) == BATTLE_TYPE::AREA_WAR) return false;
  return !land.row || (war["def_uid"] && !(war["def_uid"] == land.row["uid"]));
}

Json fought(const Player& player, const Json& war, const Land& land, const Troops& attackers, const Troops& defenders, int64_t number) {
  const bool isOpen = kindOf(war) == BATTLE_TYPE::AREA_WAR || land.type() == LandType::SNOWMAN;       // no walls
  Json log = kindOf(war) == BATTLE_TYPE::CITY_WAR
                 ? cityFight(player, "city", attackers, defenders, number)
                 : stateFight(player, isOpen ? "wild" : "city", attackers, bared(defenders, land, attackers), number);
  log.set("battle_type", "city");                          // which shows whose heroes they are
  return log;
}

void decide(Player& player, const Json& war) {
  const Land land = landOf(player, war);
  if (isGone(war, land)) {
    tellAllGone(player, war);
    return close(player, war);
  }
  const bool attacks = ownTroops(player, war, Side::Attackers).heroes.size() > 0;
  const bool defends = ownTroops(player, war, Side::Defenders).heroes.size() > 0;
  const std::vector<Player*> with = alliesIn(player, war, Side::Attackers), against = alliesIn(player, war, Side::Defenders);
  const Troops attackers = sideOf(player, war, Side::Attackers), defenders = sideOf(player, war, Side::Defenders);
  const int64_t number = nextFight(player);
  Json log = fought(player, war, land, attackers, defenders, number);

  const bool won = log["win"].whole() == 1, isRobbed = land.type() == LandType::CASTLE || land.type() == LandType::SNOWMAN;
  Player* const attacked = lord(player, war["def_uid"].whole());
  std::string loot = won && attacks && isRobbed ? lootOf(player, land) : "";
  if (attacked) loot = unsafeOf(*attacked, loot);
  Json own = log;
  own.set("rob_info", dropsOf(player.uid, loot, land.type() == LandType::CASTLE));
  log.set("rob_info", dropsOf(player.uid, loot, true));
  if (attacks || defends) takePart(player, player, war, land, own, number);
  const auto tellAllies = [&](const std::vector<Player*>& allies, Side side) {
    for (Player* const ally : allies) {
      takePart(*ally, player, war, land, log, nextFight(*ally));
      countPart(*ally, war, land, won, side);
    }
  };
  tellAllies(with, Side::Attackers);
  tellAllies(against, Side::Defenders);
  if (attacked) endure(*attacked, player.data("getPlayerInfo"), log, loot);
  if (!loot.empty()) present(player, loot);
  if (won && attacks && !isRobbed && land.row) did(player, Deed::BeatTown, levelAsTown(land));
  if (kindOf(war) != BATTLE_TYPE::CITY_WAR && (won ? attacks : defends)) did(player, Deed::WonStateWar);
  if (tyrantHolds(player, land.spot()))
    hasKilled(player, soldiersOf(defenders.heroes) - soldiersOf(log["hero_info"]["def_hero"]));
  else if (won)
    conquer(player, war, land, attacks, with);
  tellTheLate(player, war);
  close(player, war);
  if (won)
    tellAllMaps(player, land.spot());
  else
    player.everybody->push(kLandsChanged);
}
const Later fights{"warFights", [](Player& player, const Json& id) {
                     if (const Json war = rows::find(ownWars(player), "gtid", id.whole())) decide(player, war);
                   }};

// ---- Its beginning

Json open(Player& player, const Land& land, int kind, int64_t lord, const Json& state, int64_t seconds) {
  const int64_t id = player.world["lastWar"].whole() + 1;
  player.world.set("lastWar", id);
  const Json other = person(player, lord);
  const Json war = Json::map({{"gtid", id},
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
                              {"castle_name", land.row["castle_name"]}});
  Json all = ownWars(player);
  all.add(war);
  player.world.set(kWars, all);
  fights.at(player, war["end_ts"].whole(), id);
  return war;
}

void muster(Player& player, Json army) {
  const int64_t left = army["until"].whole() - player.now();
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

void countService(Player& player, const Json& war) {       // once for each war, however often he leaves it and comes back
  constexpr const char* kServed = "warsServed";
  const Json before = player.world[kServed];
  if (rows::has(before, war["gtid"].whole())) return;
  Json served = Json::array({war["gtid"]});
  for (const Json& each : warsOf(player))
    if (rows::has(before, each["gtid"].whole())) served.add(each["gtid"]);
  player.world.set(kServed, served);
  serve(player, kindOf(war) == BATTLE_TYPE::CITY_WAR ? Service::CityWar : Service::StateWar);
}

Json join(Player& player, const Json& war, const std::string& heroes, Side side) {
  const bool attacks = side == Side::Attackers;
  if (!war || war["end_ts"].whole() <= player.now()) return refuse("战斗已经开始");
  const bool isOfHisState = war["state"].whole() == ownState(player).whole();
  if (attacks != isOfHisState) return refuse(attacks ? "无法攻击此城" : "只能驻防本国城池");         // on both sides he would always win
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const BATTLE_TYPE::Id kind = kindOf(war);
  const int64_t march = marchSeconds(player, war["aim_pos"], war["land_type"].as<int>());
  if (kind == BATTLE_TYPE::AREA_WAR) {                     // the others ask for no food
    const std::string food = marchFood(player, heroes, march);
    if (!pay(player, food)) return tooPoor(player, food);
    tellStores(player);
  }
  if (attacks && kind != BATTLE_TYPE::ATK_ACT && player.data("getPlayerInfo")["protect_ts"].whole() > 0) {
    player.set("getPlayerInfo", "protect_ts", 0);
    player.everybody->push(kLandsChanged);                 // others see that his shield is gone
  }
  if (kind != BATTLE_TYPE::ATK_ACT) countService(player, war);
  setOut(player, errandOf(kind),
         Json::map({{"heroes", heroes}, {"aim", war["aim_pos"]}, {"group", war["gtid"]}, {"until", war["end_ts"]}, {"defends", attacks ? 0 : 1}}),
         march);
  return ok();
}

void announce(Player& player, const Json& war) {
  eachLord(player, war, [](const Player& lord, int64_t id) {
    lord.push(kNewWar, Json::map({{"gtid", id}}).write());
    lord.push(kLandsChanged);
  });
}

int64_t untilFight(Player& player, const Json& castleId, int landType) {   // at least until the army of who begins it can be there
  constexpr int64_t kMuster = 300, kToChoose = 120;
  return std::max(kMuster, marchSeconds(player, castleId, landType) + kToChoose);
}

Json beginStateWar(Player& player, const Json& castleId) {
  const Land town{Realm{player}.at(Spot::of(castleId))};
  const Json state = ownState(player);
  if (isGuarded(town)) return refuse("国都受禁卫保护，无法攻打");
  if (!isTown(town) && !tyrantHolds(player, town.spot())) return refuse("目标已消失");
  if (state.whole() == 0 || town.state() == state.whole()) return refuse("无法攻打本国城池");
  if (town.isProtected()) return refuse("对方处于保护中");
  const auto isAgainstIt = [&](const Json& war) { return war["aim_pos"].whole() == town.castleId().whole() && war["state"] == state; };
  if (rows::find(ownWars(player), "aim_pos", town.castleId().whole()) || std::ranges::any_of(warsOf(player), isAgainstIt))
    return refuse("本国已对此地发起国战");
  const Json war = open(player, town, BATTLE_TYPE::NATION_WAR, player.uid, state, untilFight(player, castleId, town.type()));
  announce(player, war);
  return ok(war["gtid"]);
}

// For a field of the centre, which whoever wins adds to his state.
Json beginLandWar(Player& player, const Json& castleId) {
  const Spot spot = Spot::of(castleId);
  const Realm realm{player};
  const Land field{realm.at(spot) ? realm.at(spot) : realm.openField(spot)};
  const bool isDisputed = isInSeason(player) && spot.isCentral() && !rows::find(ownWars(player), "aim_pos", field.castleId().whole());
  if (!field.row || !isDisputed || field.owner() == ownState(player).as<int>()) return refuse("无法对此地发起掠地");
  if (field.isProtected()) return refuse("对方处于保护中");
  for (const Json& war : warsOf(player))                   // a friend has begun it: he joins him
    if (kindOf(war) == BATTLE_TYPE::AREA_WAR && war["aim_pos"].whole() == castleId.whole() && war["state"] == ownState(player))
      return ok(war["gtid"]);
  const Json war = open(player, field, BATTLE_TYPE::AREA_WAR, player.uid, ownState(player), untilFight(player, castleId, field.type()));
  player.everybody->push(kLandsChanged);
  return ok(war["gtid"]);
}

Json rebateOf(const Player& player) {                      // some a day cost officials less
  Json rebate = player.data("getChiefAtkUserGroupTiliCostInfo");
  rebate.set("cut_tili", ofOffice(kSavedStamina, player.profile().post()));
  rebate.set("use_count", doneToday(player, "cityWars"));
  return rebate;
}

// The sooner it is fought, the cheaper; orders for city wars go before stamina.
Json beginCityWar(Player& player, const Json& given) {
  struct Way {
    int64_t stamina, near, far;                            // seconds that others have, for marches below and above five minutes
  };
  constexpr Way kWays[] = {{5, 0, 0}, {10, 300, 0}, {20, 600, 300}};
  constexpr int64_t kFiveMinutes = 300, kOrder = 11021, kForOne = 5;
  const Land land{Realm{player}.at(Spot::of(given.el(1)))};
  const std::string heroes = given.el(2).text();
  if (land.type() != LandType::CASTLE || land.state() == ownState(player).whole()) return refuse("无法攻击此城");
  if (land.isProtected()) return refuse("对方处于保护中");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const Way& way = kWays[std::clamp<int64_t>(given.el(3).whole(), 1, std::ssize(kWays)) - 1];
  const Json rebate = rebateOf(player);
  const bool isCheaper = rebate["use_count"].whole() < rebate["max_count"].whole();
  const int64_t stamina = std::max<int64_t>(0, way.stamina - (isCheaper ? rebate["cut_tili"].whole() : 0)),
                orders = (stamina + kForOne - 1) / kForOne;
  const bool byOrder = orders > 0 && held(player, kOrder) >= orders;
  const std::string price = byOrder ? itemText(kOrder, orders) : itemText(STAMINA, stamina);
  if (!pay(player, price)) return refuse("体力不足");
  countToday(player, "cityWars");
  const int64_t march = marchSeconds(player, given.el(1), land.type());
  const Json war = open(player, land, BATTLE_TYPE::CITY_WAR, player.uid, ownState(player), march + (march <= kFiveMinutes ? way.near : way.far) + 1);
  join(player, war, heroes, Side::Attackers);
  if (Player* const attacked = lord(player, war["def_uid"].whole()))
    expectAttack(*attacked, sharedNumber(player, war["gtid"].whole()), player.data("getPlayerInfo"), war["end_ts"].whole());
  player.everybody->push(kLandsChanged);
  return ok(war["gtid"], byOrder ? 0 : stamina, byOrder ? price : "");
}

Json huntFor(const Player& player, const Json& castleId) { // of his state
  for (const Json& war : warsOf(player))
    if (war["aim_pos"].whole() == castleId.whole() && war["state"] == ownState(player)) return war;
  return {};
}

// Three lords of one state are needed: others of his come while his army is on its way.
Json huntSnowman(Player& player, const Json& given) {
  constexpr int64_t kMuster = 300;
  const Land snowman{Realm{player}.at(Spot::of(given.el(1)))};
  const std::string heroes = given.el(2).text();
  if (snowman.type() != LandType::SNOWMAN) return refuse("目标已消失");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const Json known = huntFor(player, snowman.castleId());
  const int64_t seconds = marchSeconds(player, snowman.castleId(), snowman.type()) + kMuster;
  return join(player, known ? known : open(player, snowman, BATTLE_TYPE::ATK_ACT, player.uid, ownState(player), seconds), heroes, Side::Attackers);
}

Json huntersOf(Player& player, const Json& castleId) {     // how many lords, and how many it takes
  constexpr int64_t kNeeded = 3;
  const Json war = huntFor(player, castleId);
  return ok(war ? std::min(kNeeded, 1 + lordsWith(player, war)) : 0, kNeeded);
}

Json leaveWar(Player& player, const Json& given) {
  const Json war = warWith(player, given.el(1));
  if (kindOf(war) == BATTLE_TYPE::CITY_WAR && war["uid"].whole() == player.uid) return Json::array({2, war["gtid"]});
  for (const Json& army : armies(player))
    if (army["id"].whole() == given.el(2).whole() && !isReturning(army)) {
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
  const Json wars = warsOf(player);
  const std::optional<Land> town =
      someNear(player, [&](const Land& land) { return isTown(land) && !rows::find(wars, "aim_pos", land.castleId().whole()); });
  if (!town) return;
  const int64_t own = ownState(player).whole(), attacker = town->state() == own ? own % 3 + 1 : own;
  announce(player, open(player, *town, BATTLE_TYPE::NATION_WAR, 0, attacker, kLongMuster));
}

void attackCastle(Player& player) {
  const Json wars = warsOf(player);
  const auto isOthers = [&](const Land& land) { return static_cast<bool>(rows::find(people(player), "uid", land.row["uid"].whole())); };
  const std::optional<Land> castle = someNear(player, [&](const Land& land) {
    return land.type() == LandType::CASTLE && isOthers(land) && !rows::find(wars, "aim_pos", land.castleId().whole());
  });
  if (!castle) return;
  const auto isEnemy = [&](const Land& land) { return land.type() == LandType::CASTLE && isOthers(land) && land.state() != castle->state(); };
  const std::optional<Land> enemy = someNear(player, isEnemy);
  if (!enemy) return;
  open(player, *castle, BATTLE_TYPE::CITY_WAR, enemy->row["uid"].whole(), enemy->state(), kLongMuster);
  player.everybody->push(kLandsChanged);
}

const Later quarrel{"statesQuarrel", [](Player& player, const Json&) {
                      constexpr int64_t kPause = 3600;
                      const int64_t now = gameTime();
                      quarrel.at(player, now + kPause);
                      if (player.now() < now - kPause) return;
                      winBack(player);
                      attackTown(player);
                      attackCastle(player);
                    }};

Json warsAt(Player& player, const Json& castleId) {
  Json all = Json::array();
  for (const Json& war : warsOf(player))
    if (war["aim_pos"].whole() == castleId.whole()) all.add(withForces(player, war));
  return ok(all);
}

Json stateWars(const Player& player) {
  Json all = Json::array();
  for (const Json& war : warsOf(player))
    if (kindOf(war) == BATTLE_TYPE::NATION_WAR) all.add(war);
  return all;
}

Json centralWars(Player& player) {                         // they come with the forces of both sides
  Json all = Json::array();
  for (Json war : stateWars(player)) {
    const Json known = withForces(player, war);
    war.set("atknum", known["atk_blood"]);
    war.set("defnum", known["def_blood"]);
    all.add(war);
  }
  return ok(all);
}

const Command replies[] = {
    {"getAllGroups", [](Player& player, const Json&) { return ok(stateWars(player)); }},
    {"createAtkUserAct193Group", huntSnowman},
    {"getAct193GroupInfo", [](Player& player, const Json& given) { return huntersOf(player, given.el(1)); }},
    {"getAllCenterGroups", [](Player& player, const Json&) { return centralWars(player); }},
    {"getGroupsByGtid", [](Player& player, const Json& given) { return ok(warWith(player, given.el(1))); }},
    {"getGroupInfoDetailByPos", [](Player& player, const Json& given) { return warsAt(player, given.el(1)); }},
    {"getGroupInfoDetail",
     [](Player& player, const Json& given) {
       const Json war = warWith(player, given.el(1));
       if (!war) return refuse("战斗已经结束");
       const Kept kept = keptBy(player, war);
       return ok(Json::map({{"atk_heros", sideOf(kept.owner, kept.war, Side::Attackers).heroes},
                            {"def_heros", sideOf(kept.owner, kept.war, Side::Defenders).heroes}}));
     }},
    {"createAtkGroup", [](Player& player, const Json& given) { return beginStateWar(player, given.el(1)); }},
    {"createAreaBattle", [](Player& player, const Json& given) { return beginLandWar(player, given.el(1)); }},
    {"createAtkUserGroup", beginCityWar},
    {"getChiefAtkUserGroupTiliCostInfo", [](Player& player, const Json&) { return ok(rebateOf(player)); }},
    {"addHeroToAreaBattle",                                // 1 attacks, 2 defends
     [](Player& player, const Json& given) {
       return join(player, warWith(player, given.el(1)), given.el(2).text(), given.el(3).whole() == 1 ? Side::Attackers : Side::Defenders);
     }},
    {"addToGroup", [](Player& player, const Json& given) { return join(player, warWith(player, given.el(1)), given.el(2).text(), Side::Attackers); }},
    {"addToDefGroup",
     [](Player& player, const Json& given) { return join(player, warWith(player, given.el(1)), given.el(2).text(), Side::Defenders); }},
    {"leaveGroupHeros", leaveWar},
    {"delGroup",
     [](Player& player, const Json& given) {
       const Json war = warWith(player, given.el(1));
       if (kindOf(war) != BATTLE_TYPE::CITY_WAR || war["uid"].whole() != player.uid) return refuse("战斗已经结束");   // those of a state go on
       close(player, war);
       return ok();
     }},
};

}  // namespace

}  // namespace server
