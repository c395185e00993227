#include "server/commands/wars/sides.h"

#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/commands/march/attacks.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/people.h"

namespace server {
namespace {

void reinforce(Troops& all, const Troops& more) {          // who comes first leads them
  if (all.heroes.size() == 0)
    all = more;
  else
    for (const Json& hero : more.heroes) all.heroes.add(hero);
}

// Whoever keeps watch there defends it, too; in the castle of somebody who is played he belongs to the garrison.
bool serves(const Army& army, const War& war, Side side) {
  const bool defends = side == Side::Defenders;
  if (army.errand() == "help") return defends && !war.row["is_played"].flag() && army.aim().whole() == war.aim().whole();
  return army.war() == war.id() && army.row["defends"].flag() == defends;
}

// The strongest come to one war in so many, to others those behind them.
Troops fellows(const Player& player, const War& war, Side side) {
  constexpr int64_t kOften = 8;
  const int64_t state = side == Side::Attackers ? war.state() : war.row["def_state"].whole();
  const int64_t before = war.kind() == BATTLE_TYPE::NATION_WAR ? war.id() % kOften : 0,
                come = lordsWith(player, war) - (side == Side::Attackers ? 0 : 1);       // whoever holds it hears of it a little later
  Troops all{.heroes = Json::array()};
  int64_t place = 0;                                       // in his state, the strongest first
  for (const Json& who : people(player))
    if (who["ustate"].whole() == state && ++place > before && place <= before + come) reinforce(all, troopsOf(who));
  return all;
}

Troops holdersOf(Player& player, const War& war) {         // the guards of a town stand before the lords of its state
  const Land land = landAt(player, war.aim());
  Troops all = defendersOf(player, land);
  if (takesLord(land) && war.kind() == BATTLE_TYPE::NATION_WAR) reinforce(all, fellows(player, war, Side::Defenders));
  return all;
}

Troops madeUp(Player& player, const War& war, Side side) {
  if (side == Side::Defenders) return holdersOf(player, war);
  if (const Json lord = person(player, war.lord())) return troopsOf(lord);
  return war.kind() == BATTLE_TYPE::CITY_WAR ? Troops{.heroes = Json::array()} : fellows(player, war, side);
}

}  // namespace

int64_t lordsWith(const Player& player, const War& war) {
  constexpr int64_t kPause = 60, kMost = 5;                // seconds between them
  return std::min(kMost, 1 + (player.now() - war.begun()) / kPause);
}

bool hasArrived(const Player& player, const Army& army, const War& war) {      // what is due of another account may not have been worked off yet
  return army.isThere() || (army.isOnItsWay() && army.end() <= std::min(player.now(), war.end()));
}

Troops ownTroops(const Player& player, const War& war, Side side) {
  std::vector<int64_t> heroes;
  for (const Army& army : armies(player))
    if (serves(army, war, side) && hasArrived(player, army, war))
      for (const int64_t hero : army.heroes()) heroes.push_back(hero);
  return troopsOf(player, heroes);
}

std::vector<Player*> alliesIn(const Player& keeper, const War& war, Side side) {
  std::vector<Player*> all = fellowPlayers(keeper);
  std::erase_if(all, [&](const Player* each) { return ownTroops(*each, asShared(keeper, war), side).heroes.size() == 0; });
  return all;
}

Troops sideOf(Player& keeper, const War& war, Side side) {
  Troops all{.heroes = Json::array()};
  eachLord(keeper, war, [&](const Player& lord, const War& his) { reinforce(all, ownTroops(lord, his, side)); });
  reinforce(all, madeUp(keeper, war, side));
  return all;
}

int64_t soldiersOf(const Json& heroes) {
  int64_t all = 0;
  for (const Json& hero : heroes) all += hero["h_blood"].whole();
  return all;
}

Json attackerOf(const Player& player, const War& war) {
  if (const Json lord = person(player, war.lord())) return lord;
  return war.state() == player.profile().state() ? player.data("getPlayerInfo") : rows::find(people(player), "ustate", war.state());
}

Json withForces(Player& player, const War& war) {
  const auto [keeper, own] = keptBy(player, war);
  Json record = war.row;
  record.set("atk_blood", soldiersOf(sideOf(keeper, own, Side::Attackers).heroes));
  record.set("def_blood", soldiersOf(sideOf(keeper, own, Side::Defenders).heroes));
  return record;
}

}  // namespace server
