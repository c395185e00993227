#include "tools/benchmarks/fights.h"

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/start/boot.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/worth.h"

namespace {

using namespace server;

constexpr int64_t kArcher = 2000304, kRider = 2000305, kFoot = 2000306;

Troops lord(int64_t level, double power, const std::vector<int64_t>& heroes) {
  Json ids = Json::array();
  for (const int64_t id : heroes) ids.add(id);
  return troopsOf(Json::map({{"uid", 7}, {"ulevel", level}, {"upower", power}, {"heroes", ids}}));
}

struct Outcome {                                           // parts of all
  double won = 0, lost = 0, killed = 0, rounds = 0;
};
double lossOf(const Json& heroes) {
  double before = 0, now = 0;
  for (const Json& hero : heroes) before += hero["h_blood_before"].real(), now += hero["h_blood"].real();
  return 1 - now / before;
}
Outcome measure(const Troops& one, const Troops& other) {  // as often the attacker as the defender
  constexpr int kFights = 1000;
  Outcome all;
  for (int number = 1; number <= kFights; ++number) {
    const bool attacks = number % 2 == 0;
    const Json log = attacks ? fight("wild", one, other, number) : fight("wild", other, one, number), heroes = log["hero_info"];
    all.won += log["win"].flag() == attacks;
    all.lost += lossOf(heroes[attacks ? "atk_hero" : "def_hero"]);
    all.killed += lossOf(heroes[attacks ? "def_hero" : "atk_hero"]);
    all.rounds += static_cast<double>(log["roundInfos"].size());
  }
  return {all.won / kFights, all.lost / kFights, all.killed / kFights, all.rounds / kFights};
}
void tell(const std::string& what, const Outcome& of) {
  fmt::print("{:<44} wins {:4.0f} %  loses {:3.0f} %  kills {:3.0f} %  in {:.0f} rounds\n", what, 100 * of.won, 100 * of.lost, 100 * of.killed,
             of.rounds);
}

void even() {                                             // how often who is stronger wins, and what it costs him
  for (const auto& [level, power] : {std::pair{5, 1500.0}, {20, 7800.0}, {60, 34000.0}, {125, 248000.0}}) {
    const std::vector<int64_t> three{kArcher, kRider, kFoot};
    for (const double more : {1.0, 1.1, 1.2, 1.5, 2.0})
      tell(fmt::format("level {}: {:.0f} % of the power", level, 100 * more), measure(lord(level, power * more, three), lord(level, power, three)));
    for (const size_t count : {2, 5, 10})
      tell(fmt::format("level {}: one against {} of the same sum", level, count),
           measure(lord(level, power, {kFoot}), lord(level, power, std::vector<int64_t>(count, kFoot))));
    for (const auto& [name, who, whom] :
         {std::tuple{"foot against archers", kFoot, kArcher}, {"archers against riders", kArcher, kRider}, {"riders against foot", kRider, kFoot}})
      tell(fmt::format("level {}: {}", level, name), measure(lord(level, power, {who}), lord(level, power, {whom})));
  }
}

void campaign() {                                          // each made-up lord in the chapter that fits his level
  const Player everybody{0, "everybody"};
  for (const Json& who : everybody.world["people"]) {
    const int64_t level = who["ulevel"].whole(), chapter = std::min<int64_t>(24, 1 + level / 7);
    for (const int64_t mission : {chapter * 6 - 5, chapter * 6})
      tell(fmt::format("level {}, {} of power: mission {}", level, who["upower"].whole(), mission),
           measure(troopsOf(who), troopsOf(Json::map(), ConfigData::row("mission", mission)["monst"].text())));
  }
}

// ---- A grown lord, by the commands of the local game

struct Lord {
  explicit Lord(std::string_view kind) : own(1, kind) {
    own.everybody = &everybody;
    everybody.there = [this] { return std::vector<Player*>{&own}; };
    followPower(own);
  }
  Json ask(const char* command, const Json& arguments) { return (*Command::find(command))(own, arguments); }
  bool does(const char* command, const Json& arguments) { return ask(command, arguments).el(1).whole() == 1; }
  std::string army(size_t most = 8) const {
    std::vector<int64_t> ids = idsOn(own, Duty::Army);
    ids.resize(std::min(most, ids.size()));
    return fmt::format("{}", fmt::join(ids, ","));
  }
  void callHome() {                                        // all of them, healthy
    Json all = Json::array();
    for (Json hero : own.world["heroes"]) {
      hero.remove("wounded");
      hero.set("in_attack", 0);
      all.add(hero);
    }
    own.world.set("heroes", all);
    own.world.set("armies", Json::array());
  }
  void wait(int64_t seconds) {
    Time::advance(static_cast<double>(seconds));
    workOff(own);
  }
  Player everybody{0, "everybody"}, own;
};

void prices() {                                            // what a hundred of gold adds to his power, by all ways to spend them
  constexpr int64_t kBest = 2000304;
  constexpr double kIron = 0.00075, kDust = 0.8;           // gold for one, in the largest packs
  constexpr int kTimes = 20;
  const std::map<int64_t, double> costs{{GOLD, 1}, {IRON, kIron}, {902, kDust}, {7001, 2}, {111, 3}, {6009, 150}, {11020, 30}, {14008, 1000}};
  const auto worn = [](const Lord& lord, int item, const char* number) {
    const Json all = pieces(lord.own, item, kBest);
    return all.el(roll(1, static_cast<int>(all.size())))[number];
  };
  const auto gaze = [](Lord& lord) {                       // and melt what it brings into the first jewel that can grow
    std::string found;
    for (int time = 0; time < 18; ++time) addField(found, lord.ask("doStargaze", Json::array({1})).el(2).el(1)["count"]["uhsid"].text());
    for (const Json& jewel : pieces(lord.own, JEWEL, kBest))
      if (lord.does("combineHeroStar", Json::array({jewel["uhsid"], found, ""}))) return;
  };
  const std::tuple<const char*, int, std::function<void(Lord&)>> ways[] = {
      {"aptitudes", 5, [](Lord& lord) { lord.ask("washHero", Json::array({kBest, 2})); }},
      {"pills for aptitudes", 20, [](Lord& lord) { lord.ask("washHero", Json::array({kBest, 100})); }},
      {"skills of gear", 200, [&](Lord& lord) { lord.ask("reflashWash", Json::array({worn(lord, EQUIPMENT, "ue_id"), 2})); }},
      {"books", 3, [&](Lord& lord) { lord.ask("upgradeMilitaryBook", Json::array({worn(lord, BOOK, "umb_id")})); }},
      {"treasures", 15, [&](Lord& lord) { lord.ask("doSeasonTalismanRefine", Json::array({worn(lord, TREASURE, "ue_id")})); }},
      {"jewels", 10, gaze},
      {"artifacts", 40, [](Lord& lord) { lord.ask("doWeaponLv", Json::array({1})); }},
      {"pills for a new hero", 30, [](Lord& lord) { lord.ask("useItem", Json::array({14008, 1, 2000204})); }}};
  for (const auto& [name, often, spend] : ways) {
    double spent = 0, gained = 0;
    for (int time = 0; time < kTimes; ++time) {
      Lord lord("rich");
      for (const auto& [item, cost] : costs) give(lord.own, itemText(item, 10'000'000));
      const auto worth = [&] {
        double all = 0;
        for (const auto& [item, cost] : costs) all += cost * static_cast<double>(held(lord.own, item));
        return all;
      };
      const auto power = [&] {
        int64_t all = 0;
        for (const Json& hero : lord.own.world["heroes"])
          if (Hero{hero}.duty() == Duty::Army || Hero{hero}.id() == 2000204) all += powerOf(heroRecord(lord.own, hero));
        return static_cast<double>(all);
      };
      const double before = worth(), weak = power();
      for (int turn = 0; turn < often; ++turn) spend(lord);
      spent += before - worth();
      gained += power() - weak;
    }
    fmt::print("{:<24} {:6.0f} of gold bring {:6.0f}, a hundred {:5.1f}\n", name, spent / kTimes, gained / kTimes, 100 * gained / spent);
  }
}

void wars() {   // for towns of other states, with so many of his heroes: who wins, and whether that was told
  constexpr int kTowns = 40, kFights = 20;
  for (const size_t heroes : {1, 2, 4}) {
    double won = 0, foretold = 0, fought = 0, longest = 0;
    for (int number = 0; number < kTowns; ++number) {
      Lord lord("rich");
      lord.callHome();
      lord.own.world.set("lastWar", 100 + number);   // by which other lords come
      std::vector<Json> towns;
      for (const Json& place : Realm{lord.own}.places())
        if (const Land town{place};
            town.type() == LandType::TOWN && town.state() > 0 && town.state() != lord.own.profile().state() && !town.isProtected())
          towns.push_back(town.castleId());
      const Json town = towns[static_cast<size_t>(number) % towns.size()], id = lord.ask("createAtkGroup", Json::array({town})).el(2);
      if (!lord.does("addToGroup", Json::array({id, lord.army(heroes)}))) continue;
      const int64_t end = warWith(lord.own, id).end();
      while (lord.own.now() < end - 30) lord.wait(30);
      const War war = warWith(lord.own, id);
      if (!war) continue;
      const Troops attackers = sideOf(lord.own, war, server::Side::Attackers), defenders = sideOf(lord.own, war, server::Side::Defenders);
      double part = 0;
      for (int time = 0; time < kFights; ++time) {
        const Json log = fight("city", attackers, defenders, time);
        part += log["win"].real() / kFights;
        longest = std::max(longest, static_cast<double>(log["roundInfos"].size()));
      }
      const Json told = withForces(lord.own, war);
      won += part;
      foretold += (told["atk_force"].real() > told["def_force"].real()) == (part > 0.5) ? 1 : 0;
      ++fought;
    }
    fmt::print("wars with {} of his heroes: wins {:.0f} %, foretold {:.0f} %, of {}, the longest with {} rounds\n", heroes, 100 * won / fought,
               100 * foretold / fought, fought, longest);
  }
}

void days() {                                              // ten of them, while others may attack him; every six hours he fills up his army
  constexpr int kHours = 240, kOften = 6;
  for (const char* const kind : {"rich", "beginner"}) {
    Lord lord(kind);
    int fell = 0, repelled = 0;
    Json last = lord.own.world["raidRepelled"];
    for (int hour = 0; hour < kHours; ++hour) {
      lord.own.set("getPlayerInfo", "protect_ts", 0);
      lord.wait(3600);
      if (hour % kOften == 0) lord.ask("addHerosSoldier", Json::array({lord.army()}));
      if (lord.own.data("getPlayerInfo")["protect_ts"].whole() > 0) ++fell;
      if (lord.own.world["raidRepelled"] != last) ++repelled, last = lord.own.world["raidRepelled"];
    }
    fmt::print("{}, ten days: fell {} times, beat {} back\n", kind, fell, repelled);
  }
}

}  // namespace

void benchFights(std::string_view only) {
  constexpr std::pair<std::string_view, void (*)()> kAll[] = {
      {"even", even}, {"campaign", campaign}, {"prices", prices}, {"wars", wars}, {"days", days}};
  boot();
  Time::freeze(Time::wall());
  for (const auto& [name, run] : kAll)
    if (only.empty() || only == name) run();
}
