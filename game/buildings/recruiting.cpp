#include "game/buildings/recruiting.h"

#include <cmath>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/player/activity.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/records.h"
#include "game/player/soldier_operate.h"
#include "game/player/tech.h"

namespace {

constexpr int kShortest = 5, kStep = 5;                    // minutes
constexpr double kWhole = 10000;

struct Troop {
  int tier, time, activity;                                // technologies, and the activity that is for him alone
};
constexpr Troop kTroops[] = {{}, {3110, 1200, 321}, {3120, 1400, 322}, {3130, 2300, 323}};
bool isTroop(int troop) { return troop >= SoldierType::FOOT && troop <= SoldierType::RIDER; }

int minutes(int64_t seconds) { return static_cast<int>((seconds + 30) / 60); }

int64_t fullFood(int troop) {                              // of the dearest tier that he has
  const int64_t tier = Tech::of(Uinfo::getMaxTidByTtype(kTroops[troop].tier)).level();
  int64_t most = 0;
  for (const Json& row : ConfigData::rows("soldier_tier", troop))
    if (row["tech_lv"].whole() <= tier) most = std::max(most, row["cost_food"].whole());
  return most;
}

int64_t savedFood() {
  constexpr int kSeries = 4007;
  Tech last;
  for (const Json& known : Uinfo::getInfoFromLocal(InfoType::TECH))
    if (const Tech tech = Tech::of(Tech{known}.id()); tech.series() == kSeries && tech.id() > last.id()) last = tech;
  return last.value();
}

// The first activity that runs decides, also when it is for another troop.
double activityFactor(int troop, double factor) {
  constexpr int kAll = 320;
  for (const int activity : {kAll, 321, 322, 323})
    if (Uinfo::isActivityOn(activity)) return activity == kAll || activity == kTroops[troop].activity ? factor : 1;
  return 1;
}

}  // namespace

int64_t Recruiting::soldiers(int minutes) const {
  constexpr double kMost = 1e9;
  return std::llround(std::clamp(minutes * speed, 0., kMost));
}

Items Recruiting::cost(int minutes) const {
  constexpr int64_t kFifths = 5;
  const int64_t count = soldiers(minutes);
  Items all{{FOOD, std::llround(static_cast<double>(count) * food)}};
  if (silver > 0) all.push_back({SILVER, (count * silver + kFifths - 1) / kFifths});
  return all;
}

Recruiting recruitingAt(int barracks, int troop, const Json& camp, int64_t saved) {
  if (!isTroop(troop)) return {};
  constexpr int64_t kMilitiaSilver = 4;                    // fifths of the food, before anything makes that cheaper
  const bool isMilitia = barracks == BuildingType::BARRACKS_MILITIA;
  const int64_t full = fullFood(troop);
  const double food = std::clamp(static_cast<double>(full - savedFood()) - static_cast<double>(saved), 0., static_cast<double>(full));
  return {.speed = ConfigData::find("lv_barr", Uinfo::getBuildingLvByType(barracks))["barr_speed"].real() *
                   (1 + camp["soldier_rate"].real() / kWhole) * (isMilitia ? 2 : 1),
          .food = food * activityFactor(troop, std::round(camp["buff"].real()) / kWhole),
          .silver = isMilitia ? full * kMilitiaSilver : 0,
          .longest = basicRecruiting(troop) + minutes(recruitingExtension(SoldierOperate::getCampTsLv(barracks)))};
}

int basicRecruiting(int troop) {
  constexpr int kUntaught = 10;
  const Tech tech = isTroop(troop) ? Tech::of(Uinfo::getMaxTidByTtype(kTroops[troop].time)) : Tech();
  return tech ? minutes(tech.value()) : kUntaught;
}
int64_t recruitingExtension(int level) { return ConfigData::find("lv_barr_upgrade", level)["add_ts"].whole(); }

int minutesAt(double percent, int longest) {
  constexpr double kSlack = 0.0001;
  const double steps = static_cast<double>(longest - kShortest) / kStep;
  return steps <= 0 ? kShortest : kShortest + kStep * static_cast<int>(percent / 100 * steps + kSlack);
}
double percentAt(int minutes, int longest) { return longest <= kShortest ? 0 : std::floor(100.0 * (minutes - kShortest) / (longest - kShortest)); }
