/*
 * Reckons what a resource place yields and how long it takes. rates() reads the place's row, and
 * the sums for time and harvest work from it; a hero stops when the place is empty or the hours of
 * his quality are over, whichever comes first.
 */
#include "game/march/gathering.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/heroes/hero_types.h"

namespace {

constexpr int64_t kHour = 3600;

}  // namespace

bool Gathering::isRuin(const Land& land) { return land.type() > LandType::GOLD_MINE; }

int Gathering::item(const Land& land) {                    // 301 and 311 yield the first resource
  const int kind = land.type() % 10;
  return kind > IRON ? GOLD : std::max<int>(SILVER, kind);
}

Gathering::Rates Gathering::rates(const Land& land) {
  const Json row = ConfigData::find("wild_res", land.type(), land.level());
  return {row["max_count"].whole(), row["speed_h"].whole(), row["hlv_need"].as<int>()};
}

// Qualities outside the table take its nearest end, so 0 counts as 1.
int64_t Gathering::hours(int quality) { return hero_clt_time[std::clamp<int>(quality, 1, std::size(hero_clt_time)) - 1]; }

int64_t Gathering::secondsFor(const Rates& rates, int64_t count) {
  return rounded(std::floor(static_cast<double>(count) * kHour / static_cast<double>(std::max<int64_t>(1, rates.anHour))));
}

int64_t Gathering::secondsLeft(const Rates& rates, const Json& detail, int quality) {
  const int64_t left = Land{detail}.left(), before = detail["res_ori"] ? detail["res_ori"].whole() : left;   // when somebody began
  // With 1000 an hour, 5000 at the start, 3000 left and 4 hours to stay, he stays 14400 seconds in
  // all; 7200 are over, so 7200 remain.
  return std::max<int64_t>(0, std::min(secondsFor(rates, before), hours(quality) * kHour) - secondsFor(rates, before - left));
}

int64_t Gathering::harvest(const Rates& rates, const Json& detail, int quality) {
  return std::min(rates.anHour * hours(quality), Land{detail}.left());
}
