#include "server/commands/wars/battles.h"

#include <set>

#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/march/attacks.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/conquests.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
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

// The fight, and what comes of it for all who have taken part.
class Battle {
 public:
  Battle(Player& keeper, const War& itsWar, const Land& itsLand)
      : player(keeper), war(itsWar), land(itsLand), attacked(lord(player, war.attacked())), attacks(takesPart(Side::Attackers)),
        defends(takesPart(Side::Defenders)), attackers(alliesIn(player, war, Side::Attackers)), defenders(alliesIn(player, war, Side::Defenders)) {}

  bool run() {                                             // whether the attackers have won
    const int64_t number = nextFight(player);
    fight(number);
    const std::string loot = lootOfKeeper();
    log.set("rob_info", dropsOf(player.uid, loot, land.type() == LandType::CASTLE));
    if (attacks || defends) tell(player, number);
    for (Player* const ally : attackers) tellAlly(*ally, Side::Attackers);
    for (Player* const ally : defenders) tellAlly(*ally, Side::Defenders);
    if (attacked) endure(*attacked, player.data("getPlayerInfo"), log, loot);
    if (!loot.empty()) present(player, loot);
    countDeeds();
    if (tyrantHolds(player, land.spot()))
      hasKilled(player, killed);
    else if (won)
      conquer(player, war, land, attacks, attackers);
    return won;
  }

 private:
  bool takesPart(Side side) const { return ownTroops(player, war, side).heroes.size() > 0; }
  bool isRobbed() const { return land.type() == LandType::CASTLE || land.type() == LandType::SNOWMAN; }

  void fight(int64_t number) {
    const Troops ours = sideOf(player, war, Side::Attackers), theirs = sideOf(player, war, Side::Defenders);
    const bool isOpen = war.kind() == BATTLE_TYPE::AREA_WAR || land.type() == LandType::SNOWMAN;      // no walls
    log = war.kind() == BATTLE_TYPE::CITY_WAR ? cityFight(player, "city", ours, theirs, number)
                                              : stateFight(player, isOpen ? "wild" : "city", ours, bared(theirs, land, ours), number);
    log.set("battle_type", "city");                        // which shows whose heroes they are
    won = log["win"].flag();
    killed = soldiersOf(theirs.heroes) - soldiersOf(log["hero_info"]["def_hero"]);
  }

  std::string lootOfKeeper() const {
    const std::string loot = won && attacks && isRobbed() ? lootOf(player, land) : "";
    return attacked ? unsafeOf(*attacked, loot) : loot;
  }

  void tell(Player& one, int64_t number) const {           // what it was for him, and that he has served his state by it
    Json his = log;
    const Json more = takeHome(one, his);
    keepFight(one, number, his);
    const Land place = land.row ? land : Land{Realm{one}.openField(Spot::of(war.aim()))};
    sendReport(one, {partyOf(attackerOf(one, war)), partyOf(one, place), number, won, war.kind(), more});
    if (war.kind() != BATTLE_TYPE::ATK_ACT) serve(one, war.kind() == BATTLE_TYPE::CITY_WAR ? Service::CityWar : Service::StateWar);
  }

  void tellAlly(Player& ally, Side side) const {
    tell(ally, nextFight(ally));
    if (war.kind() != BATTLE_TYPE::CITY_WAR && won == (side == Side::Attackers)) did(ally, Deed::WonStateWar);
    if (won && side == Side::Attackers && isTown(land)) {
      did(ally, Deed::BeatTown, levelAsTown(land));
      did(ally, Deed::TookTown, levelAsTown(land));
    }
  }

  void countDeeds() const {                                // of the keeper
    if (won && attacks && !isRobbed() && land.row) did(player, Deed::BeatTown, levelAsTown(land));
    if (war.kind() != BATTLE_TYPE::CITY_WAR && (won ? attacks : defends)) did(player, Deed::WonStateWar);
  }

  Player& player;                                          // who keeps the war
  const War war;
  const Land land;
  Player* const attacked;                                  // whose castle it is, where he is played
  const bool attacks, defends;                             // the keeper himself
  const std::vector<Player*> attackers, defenders;         // lords of other accounts
  Json log{};
  bool won = false;
  int64_t killed = 0;                                      // soldiers of the defenders
};

bool isGone(const War& war, const Land& land) {            // also when the castle has moved
  if (war.kind() == BATTLE_TYPE::AREA_WAR) return false;
  return !land.row || (war.attacked() > 0 && war.attacked() != land.row["uid"].whole());
}

void tellAllGone(Player& keeper, const War& war) {
  eachLord(keeper, war, [](Player& lord, const War& his) {
    if (hasArmyIn(lord, his)) tellGone(lord, his.aim());
  });
}

void tellTheLate(Player& keeper, const War& war) {         // who were still on their way
  eachLord(keeper, war, [](Player& lord, const War& his) {
    for (const Army& army : armies(lord))
      if (army.war() == his.id() && army.isOnItsWay() && !hasArrived(lord, army, his)) return tellLate(lord, his.aim());
  });
}

void tellDeclarer(Player& keeper, const War& war) {        // that nobody has come; who is late himself hears that
  const auto isLate = [&](const Army& army) { return army.war() == war.id() && army.isOnItsWay(); };
  if (war.lord() == keeper.uid && std::ranges::none_of(armies(keeper), isLate)) tellUnfought(keeper, war.aim());
}

void decide(Player& player, const War& war) {
  if (sideOf(player, war, Side::Attackers).heroes.size() == 0) {         // declared, and nobody has come
    tellDeclarer(player, war);
    tellTheLate(player, war);
    endWar(player, war);
    return player.everybody->push(kLandsChanged);
  }
  const Land land = landAt(player, war.aim());
  if (isGone(war, land)) {
    tellAllGone(player, war);
    return endWar(player, war);
  }
  const bool won = Battle{player, war, land}.run();
  tellTheLate(player, war);
  endWar(player, war);
  if (won)
    tellAllMaps(player, land.spot());
  else
    player.everybody->push(kLandsChanged);
}

const Later fights{"warFights", [](Player& player, const Json& id) {
                     if (const War war = warWith(player, id)) decide(player, war);
                   }};

}  // namespace

void awaitBattle(Player& keeper, const War& war) { fights.at(keeper, war.end(), war.id()); }

void endWar(Player& keeper, const War& war) {
  if (Player* const attacked = lord(keeper, war.attacked())) endAttack(*attacked, sharedNumber(keeper, war.id()));
  dropWar(keeper, war);
  eachLord(keeper, war, [](Player& lord, const War& his) {
    for (const Army& army : armies(lord))
      if (army.war() == his.id() && !army.isReturning()) turnHome(lord, army);
  });
}

bool hasArmyIn(const Player& player, const War& war) { return std::ranges::count(armies(player), war.id(), &Army::war) > 0; }

}  // namespace server
