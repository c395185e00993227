#include "server/commands/wars/sides.h"

#include <set>

#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/march/attacks.h"
#include "server/commands/world/lands.h"
#include "server/people.h"

namespace server {
namespace {

// Of a war's row: the made-up lords who fight in it, by their numbers.
constexpr const char *kAttackers = "attackers", *kDefenders = "defenders";

}  // namespace

std::set<int64_t> lordsAtWar(const Player& player) {
  std::set<int64_t> all;
  const auto add = [&all](const Player& keeper) {
    for (const War& war : ownWars(keeper)) {
      all.insert(war.lord());
      for (const char* const side : {kAttackers, kDefenders})
        for (const Json& uid : war.row[side]) all.insert(uid.whole());
    }
  };
  add(player);
  for (const Player* const other : lords(player)) add(*other);
  return all;
}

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

constexpr int64_t kMost = 5;                               // made-up lords on a side

// Of a state, those who fight nowhere: the strongest come to one war in so many, to others those behind them.
Json freeLords(const Player& player, const War& war, int64_t state, const std::set<int64_t>& busy) {
  constexpr int64_t kOften = 8;
  const int64_t before = war.kind() == BATTLE_TYPE::NATION_WAR ? war.id() % kOften : 0;
  Json some = Json::array(), stronger = Json::array();
  int64_t place = 0;
  for (const Json& who : people(player)) {
    if (who["ustate"].whole() != state) continue;
    ++place;
    if (!busy.contains(who["uid"].whole())) (place > before ? some : stronger).add(who["uid"]);
  }
  for (const Json& uid : stronger) some.add(uid);          // where nobody else is left
  while (some.size() > kMost) some.remove(some.size());
  return some;
}

bool isPlayers(const Player& player, const War& war) { return war.lord() > 0 && !rows::find(people(player), "uid", war.lord()); }

// Whether any player has sent heroes who attack there; "inTime": before it is fought.
bool isJoined(const Player& keeper, const War& war, bool inTime) {
  const auto joins = [inTime](const Player& lord, const War& his) {
    return std::ranges::any_of(armies(lord), [&](const Army& army) {
      return army.war() == his.id() && !army.row["defends"].flag() && !army.isReturning() && (army.isThere() || !inTime || army.end() <= his.end());
    });
  };
  return joins(keeper, war) || std::ranges::any_of(fellowPlayers(keeper), [&](const Player* other) { return joins(*other, asShared(keeper, war)); });
}

Troops fellows(const Player& player, const War& war, Side side) {
  const bool attacks = side == Side::Attackers;
  Troops all{.heroes = Json::array()};
  if (attacks && isPlayers(player, war) && !isJoined(player, war, true)) return all;
  const Json called = war.row[attacks ? kAttackers : kDefenders];
  const int64_t come = war.kind() == BATTLE_TYPE::NATION_WAR ? called.size() : std::min(lordsWith(player, war), called.size());
  for (int64_t place = 1; place <= come; ++place) reinforce(all, troopsOf(person(player, called.el(place).whole())));
  return all;
}

// A town whose state defends it: its lords come when another one attacks.
bool isDefended(int type) { return type == LandType::TOWN || type == LandType::FAMOUS || type == LandType::NEW_FAMOUS; }

Troops holdersOf(Player& player, const War& war) {         // the guards of a town stand before the lords of its state
  const Land land = landAt(player, war.aim());
  Troops all = defendersOf(player, land);
  if (isDefended(land.type()) && war.kind() == BATTLE_TYPE::NATION_WAR) reinforce(all, fellows(player, war, Side::Defenders));
  return all;
}

// Of those who are played and will be there in time, and of the guards. Whoever has declared a war is expected with all that he has.
int64_t expected(Player& keeper, const War& war, Side side) {
  const bool defends = side == Side::Defenders;
  int64_t all = defends ? powerOf(defendersOf(keeper, landAt(keeper, war.aim())), Walls::Held) : 0;
  eachLord(keeper, war, [&](const Player& lord, const War& his) {
    std::vector<int64_t> heroes;
    for (const Army& army : armies(lord))
      if (serves(army, his, side) && !army.isReturning() && (army.isThere() || army.end() <= his.end()))
        for (const int64_t hero : army.heroes()) heroes.push_back(hero);
    all += powerOf(troopsOf(lord, heroes), defends ? Walls::Held : Walls::Stormed);
  });
  if (defends || all > 0 || !isPlayers(keeper, war)) return all;
  return attackerOf(keeper, war)["upower"].whole();
}

// Lords of both states come by how even it stands: each time another one to the weaker side, and more while it is clearly behind.
void callWhoIsNeeded(Player& keeper, War& war) {
  constexpr int64_t kEven = 90;                            // percent of what the others have
  struct Party {
    const char* field;
    Json lords, free;
    int64_t power;
    bool canCall() const { return lords.size() < kMost && lords.size() < free.size(); }
  };
  const std::set<int64_t> busy = lordsAtWar(keeper);
  const auto party = [&](Side side, const char* field, int64_t state, bool calls) {
    Party one{field, Json::array(), Json::array(), expected(keeper, war, side)};
    for (const Json& uid : war.row[field]) one.lords.add(uid), one.free.add(uid), one.power += person(keeper, uid.whole())["upower"].whole();
    for (const Json& uid : calls ? freeLords(keeper, war, state, busy) : Json::array()) one.free.add(uid);
    return one;
  };
  Party attackers = party(Side::Attackers, kAttackers, war.state(), !isPlayers(keeper, war) || isJoined(keeper, war, false)),
        defenders = party(Side::Defenders, kDefenders, war.row["def_state"].whole(), isDefended(war.landType()));
  for (bool isFirst = true;; isFirst = false) {
    Party &weaker = attackers.power < defenders.power ? attackers : defenders, &stronger = &weaker == &attackers ? defenders : attackers;
    if (!weaker.canCall() || (!isFirst && weaker.power * 100 >= stronger.power * kEven)) break;
    const Json uid = weaker.free.el(weaker.lords.size() + 1);
    weaker.lords.add(uid);
    weaker.power += person(keeper, uid.whole())["upower"].whole();
  }
  for (const Party* const each : {&attackers, &defenders}) war.row.set(each->field, each->lords);
}

War rally(Player& keeper, War war);
const Later rallies{"warRallies", [](Player& keeper, const Json& id) {
                      if (const War war = warWith(keeper, id)) rally(keeper, war);
                    }};
War rally(Player& keeper, War war) {                       // in the last minute nobody else comes: it is fought as it stands
  constexpr int64_t kPause = 60;
  callWhoIsNeeded(keeper, war);
  keepWar(keeper, war);
  if (const int64_t next = keeper.now() + kPause; next <= war.end() - kPause) rallies.at(keeper, next, war.id());
  return war;
}

Troops madeUp(Player& player, const War& war, Side side) {
  if (side == Side::Defenders) return holdersOf(player, war);
  if (const Json lord = person(player, war.lord())) return troopsOf(lord);
  return war.kind() == BATTLE_TYPE::CITY_WAR ? Troops{.heroes = Json::array()} : fellows(player, war, side);
}

}  // namespace

int64_t lordsWith(const Player& player, const War& war) {
  constexpr int64_t kPause = 60;                           // seconds between them
  return std::min(kMost, 1 + (player.now() - war.begun()) / kPause);
}

bool hasArrived(const Player& player, const Army& army, const War& war) {      // what is due of another account may not have been worked off yet
  return army.isThere() || (army.isOnItsWay() && army.end() <= std::min(player.now(), war.end()));
}

Troops ownTroops(const Player& player, const War& war, Side side, Muster muster) {
  const auto comes = [&](const Army& army) { return muster == Muster::InTime && army.isOnItsWay() && army.end() <= war.end(); };
  std::vector<int64_t> heroes;
  for (const Army& army : armies(player))
    if (serves(army, war, side) && (hasArrived(player, army, war) || comes(army)))
      for (const int64_t hero : army.heroes()) heroes.push_back(hero);
  return troopsOf(player, heroes);
}

std::vector<Player*> alliesIn(const Player& keeper, const War& war, Side side) {
  std::vector<Player*> all = fellowPlayers(keeper);
  std::erase_if(all, [&](const Player* each) { return ownTroops(*each, asShared(keeper, war), side).heroes.size() == 0; });
  return all;
}

War callLords(Player& keeper, War war) {
  const bool isStates = war.kind() != BATTLE_TYPE::CITY_WAR && !rows::find(people(keeper), "uid", war.lord());
  if (war.row[kAttackers] || !isStates) return war;
  if (war.kind() == BATTLE_TYPE::NATION_WAR) return rally(keeper, war);
  if (isPlayers(keeper, war) && !isJoined(keeper, war, false)) return war;
  war.row.set(kAttackers, freeLords(keeper, war, war.state(), lordsAtWar(keeper)));
  keepWar(keeper, war);
  return war;
}

Troops sideOf(Player& keeper, const War& itsWar, Side side, Muster muster) {
  const War war = callLords(keeper, itsWar);               // samples have called nobody yet
  Troops all{.heroes = Json::array()};
  eachLord(keeper, war, [&](const Player& lord, const War& his) { reinforce(all, ownTroops(lord, his, side, muster)); });
  reinforce(all, madeUp(keeper, war, side));
  return all;
}

int64_t soldiersOf(const Json& heroes) {
  int64_t all = 0;
  for (const Json& hero : heroes) all += hero["h_blood"].whole();
  return all;
}

Json attackerOf(const Player& player, const War& war) {
  if (const Json lord = war.lord() == player.uid ? player.data("getPlayerInfo") : person(player, war.lord())) return lord;
  return war.state() == player.profile().state() ? player.data("getPlayerInfo") : rows::find(people(player), "ustate", war.state());
}

Json withForces(Player& player, const War& war) {
  const auto [keeper, own] = keptBy(player, war);
  Json record = war.row;
  const Troops attackers = sideOf(keeper, own, Side::Attackers, Muster::InTime), defenders = sideOf(keeper, own, Side::Defenders, Muster::InTime);
  record.set("atk_blood", soldiersOf(attackers.heroes));
  record.set("def_blood", soldiersOf(defenders.heroes));
  const bool isOpen = war.kind() == BATTLE_TYPE::AREA_WAR || war.kind() == BATTLE_TYPE::ATK_ACT;
  record.set("atk_force", powerOf(attackers, isOpen ? Walls::None : Walls::Stormed));
  record.set("def_force", powerOf(defenders, isOpen ? Walls::None : Walls::Held));
  return record;
}

int64_t soldiersAgainst(Player& player, const Land& town) {
  War war{Json::map({{"gtid", player.world["lastWar"].whole() + 1},
                     {"g_type", BATTLE_TYPE::NATION_WAR},
                     {"uid", player.uid},
                     {"state", player.profile().state()},
                     {"def_state", town.state()},
                     {"aim_pos", town.castleId()},
                     {"land_type", town.type()}})};
  callWhoIsNeeded(player, war);
  return soldiersOf(fellows(player, war, Side::Defenders).heroes);
}

}  // namespace server
