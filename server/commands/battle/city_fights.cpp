#include "server/commands/battle/city_fights.h"

#include <set>

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/player/player_ids.h"
#include "server/activities.h"
#include "server/bonuses.h"

namespace server {
namespace {

constexpr int64_t kMixed = 343, kRefills = 344, kWellPlanned = 345;

// Who has more attack and defence today. Side by side, all three troops help each other.
bool isStronger(const Player& player, int64_t troop, bool isMixed) {
  constexpr std::pair<int64_t, int64_t> kStronger[] = {{340, SoldierType::RIDER}, {341, SoldierType::FOOT}, {342, SoldierType::ARCHER}};
  return (isMixed && activityOf(player, kMixed)) ||
         std::ranges::any_of(kStronger, [&](const auto& each) { return each.second == troop && activityOf(player, each.first); });
}

bool isLords(const Troops& side) { return side.leader["uid"].flag(); }     // and no garrison

Troops today(const Player& player, Troops side) {
  constexpr int64_t kMore = 200, kTroops = 3;
  if (!isLords(side)) return side;
  std::set<int64_t> troops;
  for (const Json& hero : side.heroes) troops.insert(hero["h_military"].whole());
  Json heroes = Json::array();
  for (Json hero : side.heroes) {
    if (isStronger(player, hero["h_military"].whole(), std::ssize(troops) == kTroops))
      for (const char* value : {"h_atk", "h_def"}) hero.set(value, hero[value].whole() + kMore);
    heroes.add(hero);
  }
  side.heroes = heroes;
  return side;
}

int64_t lostBy(const Json& hero) { return hero["h_blood_before"].whole() - hero["h_blood"].whole(); }

// A fifth of those whom they have beaten take the places of their own dead.
Json refilled(const Json& winners, const Json& losers) {
  constexpr int64_t kFifth = 5;
  int64_t beaten = 0;
  for (const Json& hero : losers) beaten += lostBy(hero);
  Json all = Json::array();
  for (int64_t left = beaten / kFifth; Json hero : winners) {
    const int64_t join = std::min(left, lostBy(hero));
    hero.set("h_blood", hero["h_blood"].whole() + join);
    left -= join;
    all.add(hero);
  }
  return all;
}

}  // namespace

Json cityFight(const Player& player, std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number) {
  constexpr double kStrongCounter = 1.6;
  const double counter = activityOf(player, kWellPlanned) ? kStrongCounter : kCounter;
  Json log = fight(kind, today(player, attackers), today(player, defenders), number, counter);
  const bool won = log["win"].whole() == 1;
  if (!isLords(won ? attackers : defenders) || !activityOf(player, kRefills)) return log;
  const char *const winner = won ? "atk_hero" : "def_hero", *const loser = won ? "def_hero" : "atk_hero";
  Json heroes = log["hero_info"];
  heroes.set(winner, refilled(heroes[winner], heroes[loser]));
  log.set("hero_info", heroes);
  return log;
}

Json stateFight(const Player& player, std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number) {
  constexpr int64_t kAnniversary = 190, kFestival = 602;   // the activities; that of the festival from eight to ten in the evening
  const int hour = Time::calendar(player.now()).hour;
  Json log = fight(kind, attackers, defenders, number);
  if (!activityOf(player, kAnniversary) && !(activityOf(player, kFestival) && (hour == 20 || hour == 21))) return log;
  Json sides = log["hero_info"];
  for (const char* side : {"atk_hero", "def_hero"}) {
    Json heroes = Json::array();
    for (Json hero : sides[side]) {
      hero.set("getFace", 2 * hero["getFace"].whole());
      heroes.add(hero);
    }
    sides.set(side, heroes);
  }
  log.set("hero_info", sides);
  return log;
}

Troops thinned(const Player& player, Troops enemies) {
  const double left = 1 - std::min(1.0, ownBuffRate(player, USER_BUFF_TYPE::MONSTER_SOLDIER_REDUCE));
  Json heroes = Json::array();
  for (Json hero : enemies.heroes) {
    hero.set("h_blood", std::max<int64_t>(1, rounded(hero["h_blood"].real() * left)));
    heroes.add(hero);
  }
  enemies.heroes = heroes;
  return enemies;
}

}  // namespace server
