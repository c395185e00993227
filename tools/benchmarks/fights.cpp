#include "tools/benchmarks/fights.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/player/hero_growth.h"
#include "game/start/boot.h"
#include "server/fight.h"
#include "server/heroes.h"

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

}  // namespace

void benchFights() {
  boot();
  for (const auto& [level, power] : {std::pair{5, 1500.0}, {20, 6000.0}, {60, 28000.0}, {125, 180000.0}}) {
    const std::vector<int64_t> three{kArcher, kRider, kFoot};
    for (const double more : {1.0, 1.1, 1.2, 1.5})
      tell(fmt::format("level {}: {:.0f} % of the power", level, 100 * more), measure(lord(level, power * more, three), lord(level, power, three)));
    for (const int count : {1, 2, 3, 4, 5})
      tell(fmt::format("level {}: twice a hero, against {}", level, count),
           measure(lord(level, 2 * power, {kFoot}), lord(level, power * count, std::vector<int64_t>(static_cast<size_t>(count), kFoot))));
    tell(fmt::format("level {}: one against five of the same sum", level),
         measure(lord(level, power, {kFoot}), lord(level, power, std::vector<int64_t>(5, kFoot))));
    for (const auto& [name, who, whom] :
         {std::tuple{"foot against archers", kFoot, kArcher}, {"archers against riders", kArcher, kRider}, {"riders against foot", kRider, kFoot}})
      tell(fmt::format("level {}: {}", level, name), measure(lord(level, power, {who}), lord(level, power, {whom})));
  }
}
