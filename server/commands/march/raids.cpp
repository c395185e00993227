// Lords of other states march against the player's castle while nothing protects it. The guards of his wall defend it, and his heroes at home.
#include "server/commands/march/raids.h"

#include "engine/time.h"
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "server/clock.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/buildings/wall.h"
#include "server/commands/march/reports.h"
#include "server/commands/state/relief.h"
#include "server/commands/world/changes.h"
#include "server/commands/world/lands.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

// A castle that has fallen is built up again somewhere else in its area. While he is away his people see to it.
void fall(Player& player) {
  constexpr int kFlown = 21, kMoved = 19;                  // pushes
  constexpr int64_t kPeace = 8 * 3600;
  const Spot home = Spot::of(player.data("getPlayerInfo")["castle_id"]), next = player.line ? Realm{player}.anywhere(home.area()) : home;
  burn(player, next);
  if (next == home) return;
  player.set("getPlayerInfo", "castle_id", next.castleId());
  player.set("getPlayerInfo", "protect_ts", player.now() + kPeace);
  for (const int push : {kFlown, kMoved}) player.push(push, next.castleId());
}

const Later strikes{"raidStrikes", [](Player& player, const Json& uid) {
                      const Json enemy = person(player, uid.whole()), own = player.data("getPlayerInfo");
                      const int64_t number = nextFight(player);
                      Json log = cityFight(player, "castle", troopsOf(enemy), garrison(player), number);
                      const bool lost = log["win"].whole() == 1;
                      const std::string loot = lost ? robbed({Json::map({{"land_lv", own["ulevel"]}})}) : "";
                      log.set("rob_info", dropsOf(enemy["uid"], loot, true));
                      keepFight(player, number, log);
                      loseSoldiers(player, log["hero_info"]["def_hero"]);
                      woundGuards(player, log["hero_info"]["def_hero"]);
                      if (lost) {
                        pay(player, loot);
                        fall(player);
                      }
                      sendReport(player, {partyOf(enemy), partyOf(own), number, lost, BATTLE_TYPE::CITY_WAR});
                      keepAttacks(player, "group", Json::array());
                      tellAttacks(player);
                      player.push(kLandsChanged);
                      if (lost) offerRelief(player);
                    }};

const Later setsOut{"raidSetsOut", [](Player& player, const Json&) {
                      constexpr int64_t kPause = 4 * 3600, kField = 8;
                      const Json own = player.data("getPlayerInfo"), enemy = enemyOf(player);
                      setsOut.at(player, player.now() + kPause);
                      if (!enemy || own["protect_ts"].whole() > player.now()) return;
                      const Spot home = Spot::of(own["castle_id"]), from = Spot::of(enemy["castle_id"]);
                      const int64_t arrives = player.now() + kField * (std::abs(home.x - from.x) + std::abs(home.y - from.y));
                      keepAttacks(player, "group",
                                  Json::array({Json::map({{"bid", arrives},
                                                          {"atk_type", LandType::CASTLE},
                                                          {"atk_castle_id", enemy["castle_id"]},
                                                          {"atk_uname", enemy["uname"]},
                                                          {"end_ts", arrives}})}));
                      tellAttacks(player);
                      player.push(kLandsChanged);
                      strikes.at(player, arrives, enemy["uid"]);
                    }};

}  // namespace

Json enemyOf(const Player& player) {
  const Json own = player.data("getPlayerInfo");
  const int area = Spot::of(own["castle_id"]).area();
  const auto apart = [&](const Json& who) { return std::abs(who["ulevel"].whole() - own["ulevel"].whole()); };
  Json best;
  for (const Json& who : people(player))
    if (who["ustate"] != own["ustate"] && Spot::of(who["castle_id"]).area() == area && (!best || apart(who) < apart(best))) best = who;
  return best;
}

void keepAttacks(Player& player, const char* source, const Json& attacks) { player.set("getCastleDefInfo", source, attacks); }

void tellAttacks(Player& player) {
  constexpr int kArmiesMoved = 7;                          // push
  player.push(kArmiesMoved, Json::array({1, player.data("getCastleDefInfo"), 0}).write());
}

Troops garrison(const Player& player) {
  std::vector<int64_t> heroes;
  std::string guards;
  for (const Json& hero : player.world["heroes"]) {
    const Duty duty = hero["enable"].as<Duty>();
    if (duty == Duty::Wall || (duty == Duty::Army && !hero["in_attack"].flag())) heroes.push_back(hero["h_id"].whole());
  }
  for (const Json& guard : player.world["wall"]["guards"]) guards += (guards.empty() ? "" : ",") + guard["h_id"].text();
  Troops all = troopsOf(player, heroes);
  for (const Json& guard : troopsOf(all.leader, guards).heroes) all.heroes.insert(1, guard);
  return all;
}

}  // namespace server
