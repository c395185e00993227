// Attacks on what stands on the map: camps, strongholds and the castles of others.
#include "server/commands/march/attacks.h"

#include <cmath>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/net/pushes.h"
#include "game/player/hero_growth.h"
#include "server/activities.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/cabinet/counsellor.h"
#include "server/commands/city/production.h"
#include "server/commands/draws/treasures.h"
#include "server/commands/march/gathering.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// Takes an army from the order to attack until it turns home. sendArmy checks the target and the
// heroes, takes the price and sets out with a row that holds the heroes and the aim; for resource
// land the errand is "gather" instead. When an attack arrives, fightThere looks at the land
// afresh, fights the troops that defendersOf finds, and rolls the loot once for log, news and
// load. The report goes out before beatCamp or burn changes the land. What beatCamp keeps, the
// highest level of bandits beaten, decides in whyNotThere whom he may attack next.
constexpr Event kWins = EventName::WILD_BATTLE_WIN_LV, kLoot = EventName::GET_NEW_MONST_LOOT;

// What activities add to the loot of bandits: more of it, or an order to move the castle.
int64_t timesFound(const Player& player, int64_t item) {
  constexpr int64_t kResources = 201, kBlueprints = 202;
  constexpr int64_t kFirstPlan = 2001, kLastPlan = 2999;
  const bool isPlan = item >= kFirstPlan && item <= kLastPlan;
  // Resources are the items up to IRON, and orders go by their range of numbers. Each kind is
  // doubled by its own activity alone; anything else stays at one.
  return (item <= IRON && activityOf(player, kResources)) || (isPlan && activityOf(player, kBlueprints)) ? 2 : 1;
}
constexpr int64_t kSouthernToken = 72;
int64_t tokensFound(const Player& player) {                // half a one is one of two
  constexpr int kWhole = 100;
  // Rounds up or down by chance, so that the average is right. For 0.5 it is 50 plus 0 to 99,
  // which reaches 100 in half of the rolls; 1.25 gives 2 in 25 of 100 and otherwise 1.
  return (std::llround(southernLoot(player) * kWhole) + roll(0, kWhole - 1)) / kWhole;
}
std::string orderToMove(const Player& player) {
  constexpr int64_t kOrders = 203;
  constexpr int kChance = 20;
  // Starts with a comma, so it can only follow other loot.
  return activityOf(player, kOrders) && roll(1, 100) <= kChance ? ",11001|1" : "";
}

}  // namespace

// The loot as text, by the table of drops for the type and level of the land; cities are robbed
// instead. It rolls dice, so two calls for one fight would differ: call it once and pass the text
// on.
std::string lootOf(const Player& player, const Land& land) {
  constexpr int kChance = 30;                              // percent, of what is not certain
  constexpr int64_t kSilk = 6001, kCopper = 6004, kHandful = 3;            // a smith needs more than one of these
  const int64_t level = std::max<int64_t>(1, land.row["land_lv"].whole());
  if (land.kind().isCity()) return robbed(land);
  // Sets the amounts alone. The rows of the table are still chosen by the level of the land, for
  // generals too.
  const int64_t worth = LandType::isGeneral(land.type()) ? player.profile().level() : level;       // he is as strong as his enemy
  std::string all;
  for (const Json& row : player.data("getAllWildDropInfo")) {
    if (row["w_type"].whole() != land.type() || row["w_lv"].whole() != level) continue;
    for (const int64_t item : numbers(row["drop"].text())) {
      // Certain items come without a roll, the others in 30 of 100 cases, each rolled for itself.
      if (!rows::has(row["certain_drop"], item) && roll(1, 100) > kChance) continue;
      const int64_t times = land.type() == LandType::BANDITS ? timesFound(player, item) : item == kSouthernToken ? tokensFound(player) : 1;
      // Tokens can come to none, and an item with a count of zero must not get into the list.
      if (times == 0) continue;
      // Bandits of level 5 leave 2000 of a resource, or 4000 while its activity runs.
      addField(all, itemText(item, (item <= IRON ? worth * 400 : item >= kSilk && item <= kCopper ? kHandful : 1) * times));
    }
  }
  // With nothing found there is no order either, as its comma would then open the list.
  return all.empty() || land.type() != LandType::BANDITS ? all : all + orderToMove(player);
}

namespace {

// Now and then they leave something that shortens the work in the city: building is 1, recruiting 2, research 3; 0 for nothing.
int64_t speedUpFrom(Player& player) {
  constexpr int64_t kOften = 135;                          // the activity
  const int chance = activityOf(player, kOften) ? 75 : 25;
  // First whether there is anything, then which of three: at 25 percent each kind has about 8.
  const int kind = roll(1, 100) <= chance ? roll(1, 3) : 0;
  if (kind == 1) {
    const Json job = rows::find(player.data("getBuildingTeamInfo"), "isused", 1);
    // Nothing is being built, so the find is lost; no other kind is tried in its place.
    if (!job) return 0;
    player.change("getBuildingTeamInfo", "team_id", job["team_id"].whole(), [](Json& now) { now.set("drop_acc_free", 1); });
    return kind;
  }
  constexpr std::pair<int, const char*> kWorks[] = {
      {2, ProduceType::SOLIDER_FOOT}, {2, ProduceType::SOLIDER_ARCHER}, {2, ProduceType::SOLIDER_CAVALRY}, {3, ProduceType::TECH}};
  // Entries of another kind give an empty work and are passed over. Recruiting has three places,
  // and the first with work in it gets the mark.
  for (const auto& [of, type] : kWorks)
    if (Json work = of == kind ? findProduction(player, type) : Json()) {
      work.set("drop_acc_free", 1);
      replaceProduction(player, type, work);
      return kind;
    }
  return 0;
}

// The key under which beatCamp counts and wanderingGeneral reads; both have to use this one.
std::string beatenToday(int general) { return fmt::format("general{}", general); }

// One of the famous ones, of the lord's own level, and five levels lower each time that he has been beaten that day.
Troops wanderingGeneral(const Player& player, const Land& land) {
  constexpr int64_t kGenerals = 1'000'000, kLost = 5;
  // The types of generals follow FLEEING_BOSS, and their rows follow 1,000,000 in the same order.
  const std::string name = ConfigData::row("monst", kGenerals + land.type() - LandType::FLEEING_BOSS)["h_name"].text();
  // A lord of level 50 who has beaten him twice today meets him at 40. For a lord of level 8 it
  // would be -2, so it stays at 1.
  const int64_t lost = kLost * doneToday(player, beatenToday(land.type())), level = std::max<int64_t>(1, player.profile().level() - lost);
  Troops alone{.leader = Json::map({{"t", land.type()}, {"lv", level}, {"s", 0}}), .heroes = Json::array()};
  // The two tables are joined by name, as the general's row is not that of the hero. The first
  // match is enough; without one he comes with no heroes.
  for (const Json& known : ConfigData::rows("hero"))
    if (known["h_id"].whole() > kGenerals && known["h_name"].text() == name && alone.heroes.size() == 0) {
      Json hero = plainHero(Json::map({{"h_id", known["h_id"]}, {"h_lv", level}}));
      hero.set("index", known["index"]);
      alone.heroes.add(hero);
    }
  return alone;
}

void leave(Player& player, Spot camp) {                    // others settle there later
  constexpr int64_t kPause = 1800;
  // The time given is 1800 seconds from now, half an hour.
  changeLand(player, camp, Json::map({{"land_type", LandType::NOTHING}}), player.now() + kPause);
}

}  // namespace

void beatCamp(Player& player, const Land& land) {
  leave(player, land.spot());
  hasBeaten(player, land.type());
  if (land.type() == LandType::COUNSELLOR) beatDrillCamp(player, land.row["land_lv"].whole());
  // Each victory lowers the level at which wanderingGeneral sends the same one today.
  if (LandType::isGeneral(land.type())) countToday(player, beatenToday(land.type()));
  if (land.type() != LandType::BANDITS) return;
  countToday(player, "bandits");
  did(player, Deed::BeatBandits, land.row["land_lv"].whole());
  // The highest level stays when weaker bandits are beaten, so an easy fight never closes levels
  // already open. The count rises each time.
  const Json now = player.change("getWildBattleWinLv", [&](Json& wins) {
    wins.set("atk_lv", std::max(wins["atk_lv"].whole(), land.row["land_lv"].whole()));
    wins.set("win_count", wins["win_count"].whole() + 1);
  });
  player.push(kWins, now.write());
}

namespace {

int64_t lostIn(const Json& log) {
  int64_t lost = 0;
  // Soldiers of the attacker alone, before less after, over all his heroes.
  for (const Json& hero : log["hero_info"]["atk_hero"]) lost += hero["h_blood_before"].whole() - hero["h_blood"].whole();
  return lost;
}

// What else a beaten camp has brought, by the fields of reports.
void addFrom(Player& player, const Land& camp, Json& report) {
  const int type = camp.type();
  if (type == LandType::TRAITORS) changeFields(report, traitorsNews(player, camp.spot()));
  // This rolls and also marks the work in the city, so it may run once for a won fight. The push
  // to the client reads the result from the report's fields.
  report.set("is_drop_acc_free", speedUpFrom(player));
  if (LandType::isGeneral(type)) report.set("is_arrest", fmt::format("1|{}", type));   // he has fled
}

void fightThere(Player& player, Army army) {
  constexpr int64_t kFew = 100;                            // soldiers
  // The march took time: the camp may be gone or have fled by now, and both cases turn home
  // without a fight or loot.
  const Land land = landAt(player, army.aim());
  if (!land.row) {                                         // somebody else was there before
    tellGone(player, army.aim());
    return turnHome(player, army);
  }
  if (hasFled(player, land.type(), land.spot())) {
    leave(player, land.spot());
    tellFled(player, land.spot());
    player.everybody->push(kLandsChanged);
    return turnHome(player, army);
  }
  // Taken before the fight, because the fight, its kept log and the report have to share one
  // number.
  const int64_t number = nextFight(player);
  const bool isCity = land.kind().isCity();
  const Troops own = troopsOf(player, army.heroes()), there = defendersOf(player, land),
               others = land.type() == LandType::BANDITS ? thinned(player, there) : there;
  Json log = isCity ? cityFight(player, "castle", own, others, number) : fight("monster", own, others, number);
  const bool won = log["win"].whole() == 1;
  // Rolled here once; the log, the news of loot and the army's load all use this text.
  const std::string loot = won ? lootOf(player, land) : "";
  log.set("rob_info", dropsOf(player.uid, loot, isCity));
  Json more = takeHome(player, log);
  keepFight(player, number, log);
  if (won && !isCity) addFrom(player, land, more);
  const int64_t mail = sendReport(player, {partyOf(player.data("getPlayerInfo")), partyOf(player, land), number, won, BATTLE_TYPE::ATK_NORMAL, more});
  if (won && !isCity) {
    beatCamp(player, land);
    // Fewer than 100 soldiers lost counts as easy: 99 do, 100 do not.
    if (land.type() == LandType::BANDITS && lostIn(log) < kFew) did(player, Deed::BeatEasily, land.row["land_lv"].whole());
    player.push(kLoot, Json::map({{"mid", mail}, {"get", dropsOf(player.uid, loot)}, {"dropFreeAcc", more["is_drop_acc_free"]}}).write());
  }
  // Towns are cities as well and burn below, but it takes a castle to rob a treasure and to count
  // as beating a lord.
  if (won && land.type() == LandType::CASTLE) {
    robTreasure(player, land.row);
    did(player, Deed::BeatLord, land.row["land_lv"].whole());
  }
  if (won && isCity) burn(player, land.spot());
  // Has to be set before turnHome, which is given the army with its load.
  army.row.set("load", loot);
  turnHome(player, army);
  player.everybody->push(kLandsChanged);
}

// Ties the name that sendArmy gives to setOut to what happens on arrival; the two names have to
// agree.
const Errand attack{"attack", {.duty = HERO_STATU::IN_ATK, .arrives = fightThere}};

// An empty answer means that he may go. Whether the land is there comes first, since all other
// checks read it.
Json whyNotThere(const Player& player, const Land& land) {
  if (!land.row) return refuse("目标已消失");
  if (land.castleId().whole() == player.home().castleId()) return refuse("无法攻击自己的城池");
  if (land.type() == LandType::CASTLE && lord(player, land.row["uid"].whole())) return refuse("无法攻击此城");       // only in a war
  if (land.isProtectedForEver() || land.protectedUntil() > player.now()) return refuse("对方处于保护中");
  // One level above the best so far: whoever has beaten none may attack level 1, and after level 7
  // the limit is 8.
  const int64_t next = player.data("getWildBattleWinLv")["atk_lv"].whole() + 1;
  if (land.type() == LandType::BANDITS && land.row["land_lv"].whole() > next) return refuse("需要先击败更低级的流寇");
  return {};
}

Json sendArmy(Player& player, const Json& arguments) {
  const Land land = landAt(player, arguments.el(1));
  const std::string heroes = arguments.el(2).text();
  // Both refusals come before the price is taken, so an order that is refused costs neither food
  // nor gold.
  if (const Json refusal = whyNotThere(player, land)) return refusal;
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const int64_t seconds = marchSeconds(player, arguments.el(1), land.type());
  const std::string food = marchFood(player, heroes, secondsFed(player, arguments.el(1), land.type()));
  const bool gathers = land.kind().group == LandKind::Group::Resource;
  // Food and gold are paid as one price: either lacking refuses the whole march.
  const std::string price = fmt::format("{},{}|{}", food, static_cast<int>(GOLD), priceToSeize(player, land));
  if (!pay(player, price)) return tooPoor(player, price);
  // Comes after paying, so an order he can't afford leaves his protection as it was. Land that
  // costs gold to seize does not end it.
  if (isTaken(player, land) && !priceToSeize(player, land)) player.set("getPlayerInfo", "protect_ts", 0);   // his own state takes no revenge
  Json army = Json::map({{"heroes", heroes}, {"aim", arguments.el(1)}});
  // The rate goes by the first hero of the list, so their order matters.
  if (gathers) army.set("bonus", gatheringRate(player, land, numbers(heroes)[0]));
  if (priceToSeize(player, land) > 0) army.set("seizes", 1);
  setOut(player, gathers ? "gather" : "attack", army, seconds);
  // The food is item and amount with a bar between; the amount is what goes back.
  return ok(0, numbers(food, '|')[1]);
}

const Command replies[] = {{"doAtkCastle", sendArmy}, {"createAtkAct193", sendArmy}};

// By as many as everybody reads at the town, fewer after raids. They are worth what those of lords are, so that the numbers of both sides can be
// compared.
Troops manned(const Player& player, const Land& town, Troops guards) {
  // At least 1, since the soldiers are divided by it.
  const int64_t count = std::max<int64_t>(1, guards.heroes.size());
  Json heroes = Json::array();
  for (Json hero : guards.heroes) {
    constexpr double kArms = 1.5;                          // attack and defence, each for a soldier
    // Of 9000 soldiers three guards get 3000 each, and a remainder is dropped. Attack is then 4500
    // divided by kAttack. Raids lower h_blood alone: h_blood_max, attack and defence go by the
    // full number.
    const int64_t soldiers = townSoldiers(town) / count;
    hero.set("h_blood_max", soldiers);
    hero.set("h_atk", static_cast<int64_t>(kArms * static_cast<double>(soldiers) / ConfigData::Force::kAttack));
    hero.set("h_def", static_cast<int64_t>(kArms * static_cast<double>(soldiers) / ConfigData::Force::kDefence));
    hero.set("h_blood", townSoldiersNow(player, town) / count);
    heroes.add(hero);
  }
  guards.heroes = heroes;
  return guards;
}

}  // namespace

// Who stands against an attack. The castle of a lord who plays has his garrison, another castle
// the troops of its person, and a general comes alone. All else is put together from the table of
// monsters, where a row's number is its kind times 1000 plus its level.
Troops defendersOf(const Player& player, const Land& land) {
  if (land.type() == LandType::CASTLE) {
    const int64_t uid = land.row["uid"].whole();
    const Player* const played = lord(player, uid);
    return played ? garrison(*played) : troopsOf(person(player, uid));
  }
  constexpr int kMost = 40, kHeroes = 3;                   // of the table of monsters, which has a guard for all towns
  constexpr int64_t kLevels = 4;                           // of a lord, for each of theirs
  if (LandType::isGeneral(land.type())) return wanderingGeneral(player, land);
  const bool isTown = land.kind().isCity(), flees = land.type() == LandType::FLEEING_BOSS;       // with men who fit whom they meet
  // For one who flees the land's level is ignored: a lord of level 60 meets level 15.
  const int64_t known = flees ? player.profile().level() / kLevels : land.row["land_lv"].whole();
  // Famous towns are those with a side above 1. One of level 5 has guards of 25, one of 10 reaches
  // 40, and higher ones stay at 40, the end of the table.
  const int level = static_cast<int>(std::clamp<int64_t>(isTown && land.side() > 1 ? 10 + 3 * known : known, 1, kMost));   // famous towns
  const int type = flees ? int{LandType::TYRANT} : land.type();
  // A type without a row for this level is guarded by bandits of the same level.
  const bool isKnown = static_cast<bool>(ConfigData::find("monst", type * 1000 + level));
  const int kind = isTown ? LandType::TOWN : isKnown ? type : LandType::BANDITS;
  // A camp of level 1 has one guard, level 2 has two, and three is the most. Towns have three at
  // any level.
  const int count = isTown ? kHeroes : std::min(kHeroes, level);         // the first camps are for lords with few heroes
  std::string heroes;
  // Each guard is a level below the one before, down to 1: level 5 gives 5, 4 and 3, a town of
  // level 2 gives 2, 1 and 1.
  for (int hero = 0; hero < count; ++hero) heroes += fmt::format("{}{}", hero ? "," : "", kind * 1000 + std::max(1, level - hero));
  const Troops all =
      troopsOf(Json::map({{"t", land.type()}, {"t_param", isTown ? land.castleId() : Json(level)}, {"lv", level}, {"s", land.state()}}), heroes);
  // Where takesLord holds, the guards keep their heroes but get their soldiers from the town's own
  // count.
  return takesLord(land) ? manned(player, land, all) : all;
}

}  // namespace server
