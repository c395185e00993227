// Lords of other states march against the player's castle while nothing protects it. The guards of his wall defend it, and his heroes at home.
#include "server/commands/march/raids.h"

#include <set>

#include "engine/time.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/heroes/line_up.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/buildings/wall.h"
#include "server/commands/draws/treasures.h"
#include "server/commands/heroes/soldiers.h"
#include "server/commands/march/reports.h"
#include "server/commands/state/relief.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/world/lands.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

// A castle that has fallen is built up again somewhere else in its area. While he is away his people see to it, unless another player has come.
void fall(Player& player, bool flies) {
  constexpr int64_t kPeace = 8 * 3600;
  const Spot home = player.home(), next = flies ? Realm{player}.anywhere(home.area()) : home;
  const bool isBewitched = bewitch(player);                // then nothing protects him
  burn(player, next);
  if (!isBewitched) player.set("getPlayerInfo", "protect_ts", player.now() + kPeace);
  if (next == home) return;
  sendHelpHome(player);
  player.set("getPlayerInfo", "castle_id", next.castleId());
  for (const Event push : {EventName::FLY_AWAY, EventName::MAP_CLOSE}) player.push(push, next.castleId());
}

constexpr const char* kRepelled = "raidRepelled";          // when

Troops armyOf(const Json& enemy) {                         // the others stay at home
  constexpr int64_t kYoung = 30;
  const int64_t count = enemy["ulevel"].whole() < kYoung ? 1 : 2;
  Troops army = troopsOf(enemy);
  while (army.heroes.size() > count) army.heroes.remove(count + 1);
  return army;
}

}  // namespace

// Only what his storehouse has no room for can be carried off.
std::string unsafeOf(const Player& player, const std::string& loot) {
  if (storesTreasures(player)) return "";                  // they are all that enemies take
  std::string all;
  for (const std::string& one : fields(loot, ',')) {
    const std::vector<int64_t> item = numbers(one, '|');
    const int64_t count = std::min(item[1], held(player, item[0]) - safeInStore(player, item[0]));
    if (count > 0) addField(all, itemText(item[0], count));
  }
  return all;
}

namespace {

const Later strikes{"raidStrikes", [](Player& player, const Json& uid) {
                      const Json enemy = person(player, uid.whole());
                      fillGuards(player);
                      Json log = cityFight(player, "castle", thinned(player, armyOf(enemy)), garrison(player), nextFight(player));
                      const std::string loot =
                          log["win"].flag() ? unsafeOf(player, robbed({Json::map({{"land_lv", player.profile().level()}})})) : "";
                      log.set("rob_info", dropsOf(enemy["uid"], loot, true));
                      endAttack(player, player.now());
                      endure(player, enemy, log, loot);
                    }};

const Later setsOut{"raidSetsOut", [](Player& player, const Json&) {
                      constexpr int64_t kPause = 4 * 3600, kLesson = 12 * 3600, kField = 8;      // kLesson: after they were beaten
                      const Json own = player.data("getPlayerInfo"), enemy = enemyOf(player);
                      setsOut.at(player, player.now() + kPause);
                      const int64_t now = player.now();
                      if (!enemy || own["protect_ts"].whole() > now || now < player.world[kRepelled].whole() + kLesson || awaitsRelief(player))
                        return;
                      const Spot home = player.home(), from = Spot::of(enemy["castle_id"]);
                      const int64_t arrives = player.now() + kField * home.fieldsTo(from);
                      expectAttack(player, arrives, enemy, arrives);
                      strikes.at(player, arrives, enemy["uid"]);
                    }};

bool isWounded(const Player& player, const Json& row) {
  const Json hero = heroRecord(player, row);
  return hero["h_blood"].whole() < hero["h_blood_max"].whole();
}

// The places of the heroes on duty, as his client shows them.
std::map<int64_t, int64_t> placesOf(const Player& player) {
  Json army = heroesOn(player, Duty::Army);
  rows::sort(army, {{"h_qua", Down}, {"h_lv", Down}, {"h_id", Up}});
  std::vector<Defender> listed;
  for (const Json& hero : army) listed.push_back({hero["h_id"].as<int>(), hero["in_defend"].whole()});
  const LineUp order = defenceOrder(listed);
  std::map<int64_t, int64_t> places;
  for (const int hero : order.heroes()) places.emplace(hero, places.size());
  return places;
}

// Of a friend, with the soldiers whom he has brought.
Json guestsHero(const Player& player, const Json& guest) {
  const Json lord = person(player, guest["uid"].whole());
  const Json known = rows::find(heroesOf(lord), "h_id", guest["hid"].whole());
  Json hero = sentBy(lord ? lord : guest, known ? known : plainHero(Json::map({{"h_id", guest["hid"]}, {"h_lv", guest["ulevel"]}})));
  hero.set("h_blood_max", std::max(hero["h_blood_max"].whole(), guest["h_blood"].whole()));
  hero.set("h_blood", guest["h_blood"]);
  return hero;
}

}  // namespace

// Whoever is about as strong as he is, from as near as there are any: on each day another one of those whose levels are the closest to his.
Json enemyOf(const Player& player) {
  constexpr int kSide = 5, kNobodyFits = 99;               // areas in a row of the map
  constexpr int64_t kMost = 3, kAbove = 8, kBelow = 25, kDay = 86400;
  const Profile own = player.profile();
  const int area = player.home().area();
  std::map<std::pair<int, int64_t>, Json> enemies;         // by areas between them, then by levels
  for (const Json& who : people(player)) {
    if (who["ustate"] == own.state() || rows::has(player.world["friends"], who["uid"].whole())) continue;
    const int his = Spot::of(who["castle_id"]).area();
    const int64_t above = who["ulevel"].whole() - own.level();
    const int away = std::max(std::abs(his / kSide - area / kSide), std::abs(his % kSide - area % kSide));
    enemies.emplace(std::pair(above <= kAbove && above >= -kBelow ? away : kNobodyFits, std::abs(above)), who);
  }
  std::vector<Json> near;
  for (const auto& [order, who] : enemies)
    if (order.first == enemies.begin()->first.first && std::ssize(near) < (order.first == kNobodyFits ? 1 : kMost)) near.push_back(who);
  return near.empty() ? Json() : near[static_cast<size_t>(player.now() / kDay % std::ssize(near))];
}

// The strongest whom he surely beats, a few minutes from his castle; without one the weakest of the area.
Json preyOf(const Player& player) {
  constexpr int64_t kAbove = 3;                            // levels
  constexpr int kNear = 20;                                // fields
  const Profile own = player.profile();
  const Spot home = player.home();
  Json prey;
  for (const Json& who : people(player)) {                 // the strongest first
    const Spot his = Spot::of(who["castle_id"]);
    if (his.area() != home.area() || who["ustate"] == own.state()) continue;
    prey = who;
    if (who["ulevel"].whole() <= own.level() + kAbove && his.fieldsTo(home) <= kNear) break;
  }
  return prey;
}

namespace {

std::set<Player*> alliesOf(const Player& player) {         // each of them once
  std::set<Player*> all;
  for (const Help& each : helpFor(player)) all.insert(each.lord);
  return all;
}

}  // namespace

void expectAttack(Player& player, int64_t id, const Json& enemy, int64_t arrives) {
  Json all = player.data("getCastleDefInfo")["group"];
  rows::put(
      all, "bid",
      Json::map(
          {{"bid", id}, {"atk_type", LandType::CASTLE}, {"atk_castle_id", enemy["castle_id"]}, {"atk_uname", enemy["uname"]}, {"end_ts", arrives}}));
  keepAttacks(player, "group", all);
  player.everybody->push(kLandsChanged);
}

void endAttack(Player& player, int64_t id) {
  Json all = player.data("getCastleDefInfo")["group"];
  rows::remove(all, "bid", id);
  keepAttacks(player, "group", all);
  player.everybody->push(kLandsChanged);
}

void endure(Player& player, const Json& enemy, Json log, const std::string& loot) {
  const Json own = player.data("getPlayerInfo");
  const bool lost = log["win"].flag();
  const int64_t number = nextFight(player);
  const Json more = withstand(player, log);
  keepFight(player, number, log);
  tellAllies(player, partyOf(enemy), log);                 // now: the castle moves
  if (lost) {
    pay(player, loot);
    tellStores(player);
    fall(player, player.line || lord(player, enemy["uid"].whole()));
  }
  sendReport(player, {partyOf(enemy), partyOf(own), number, lost, BATTLE_TYPE::CITY_WAR, more});
  player.everybody->push(kLandsChanged);
  if (lost)
    offerRelief(player);
  else
    player.world.set(kRepelled, player.now());
}

void tellAllies(const Player& player, const Json& attacker, const Json& log) {
  for (Player* const ally : alliesOf(player)) {
    const int64_t number = nextFight(*ally);
    keepFight(*ally, number, log);
    sendReport(*ally, {attacker, partyOf(player.data("getPlayerInfo")), number, log["win"].flag(), BATTLE_TYPE::CITY_WAR});
  }
}

void keepAttacks(Player& player, const char* source, const Json& attacks) {
  const Json before = player.data("getCastleDefInfo")[source];
  if (before == attacks || before.size() + attacks.size() == 0) return;
  player.set("getCastleDefInfo", source, attacks);
  player.push(kArmiesMoved, Json::array({1, player.data("getCastleDefInfo"), 0}).write());
}

// The guards of the wall stand before all others, then his heroes as he has ordered them, those of the guards' office who lack nobody, and friends.
Troops garrison(const Player& player) {
  constexpr int64_t kLast = 5;                             // behind who has a place in the order
  Json own = Json::array();
  std::map<int64_t, int64_t> places = placesOf(player);
  for (const Json& hero : player.world["heroes"]) {
    const Duty duty = Hero{hero}.duty();
    const bool isAtHome = duty == Duty::Army && !hero["in_attack"].flag();
    if (!isAtHome && (duty != Duty::Wall || isWounded(player, hero))) continue;
    const int64_t place = isAtHome ? 1 + places[hero["h_id"].whole()] : hero["in_defend"].whole();
    own.add(Json::map({{"h_id", hero["h_id"]}, {"group", isAtHome ? 0 : 1}, {"place", place > 0 ? place : kLast}}));
  }
  rows::sort(own, {{"group", Up}, {"place", Up}, {"h_id", Up}});
  std::vector<int64_t> order;
  for (const Json& hero : own) order.push_back(hero["h_id"].whole());
  const Troops heroes = troopsOf(player, order);
  Troops all{heroes.leader, guardsOf(player)};
  for (const Json& hero : heroes.heroes) all.heroes.add(hero);
  for (const Json& guest : player.world["guests"]) all.heroes.add(guestsHero(player, guest));
  for (const Help& ally : helpFor(player))
    for (const Json& hero : troopsOf(*ally.lord, ally.army.heroes()).heroes) all.heroes.add(hero);
  return all;
}

std::vector<Help> helpFor(const Player& player) {
  std::vector<Help> all;
  const Json home = player.home().castleId();
  for (Player* const ally : lords(player))
    for (const Army& army : armies(*ally))
      if (army.staysAt("help", home)) all.push_back({ally, army});
  return all;
}

void sendHelpHome(Player& player) {
  for (const Help& ally : helpFor(player)) turnHome(*ally.lord, ally.army);
}

Json withstand(Player& player, Json& log) {
  const Json fought = log["hero_info"]["def_hero"];
  Json guests = Json::array();
  for (Json guest : player.world["guests"]) {              // who has lost all his soldiers goes home
    for (const Json& hero : fought)
      if (hero["uid"] == guest["uid"] && hero["h_id"] == guest["hid"]) guest.set("h_blood", hero["h_blood"]);
    if (guest["h_blood"].whole() > 0) guests.add(guest);
  }
  player.world.set("guests", guests);
  woundGuards(player, fought);
  for (Player* const ally : alliesOf(player)) {
    Json his = log;
    takeHome(*ally, his);
  }
  const Json more = takeHome(player, log);
  if (!player.line) fillWhoIsHome(player);                 // whom he could see to himself, were he there
  return more;
}

}  // namespace server
