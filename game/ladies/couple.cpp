/*
 * Works out what follows from a lady and a hero together, how intimacy grows or is won back, and
 * how old a child is. The match leads to a rate, on which both speed() and the gold of wayBack()
 * rest; pointsOf() is the measure for levels in grown() and wayBack() alike.
 */
#include "game/ladies/couple.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"

namespace {

constexpr int64_t kYear = 3600;

double rateOf(int64_t match) { return ConfigData::find("female_add_exp_rate", match)["rate"].real(); }

}  // namespace

int64_t Couple::match() const { return ConfigData::getFemaleHeroMatch(lady.id(), hero); }
int64_t Couple::speed() const { return rounded(rateOf(match()) / 100); }

// Aptitude counts for whom she strengthens most, and for others only if she gives it to everybody.
Abilities Couple::gains(int quality) const {
  const bool mixed = isFavoured();
  Abilities all = ConfigData::combineForceDef(mixed ? ConfigData::getFemaleHeroMixAbility(lady.id(), quality)
                                                    : ConfigData::getFemaleHeroBaseAbility(lady.id(), quality));
  if (!mixed && !ConfigData::hasFmealeHeroBaseExtraInc(lady.id(), lady.quality()))
    std::erase_if(all, [](const Ability& each) { return each.type == ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC; });
  return all;
}

int64_t pointsOf(int level) { return ConfigData::find("female_hero_flv", level)["need_exp"].whole(); }
Intimacy grown(Intimacy now, int64_t points) {
  now.points = plus(now.points, points);
  while (now.level < Lady::kMostIntimate && now.points > pointsOf(now.level)) now.points -= pointsOf(now.level++);
  return now;
}

WayBack wayBack(const Lady& lady) {
  constexpr int64_t kFull = 100;                           // gold; above it only full hundreds count
  constexpr double kGold = 3000;
  const Lady former = lady.former();
  // Starts below zero by the points she has already. With 30 points at level 2, a former level 4,
  // and levels that need 100 and 200, this gives -30 + 100 + 200 = 270.
  WayBack way{.level = std::min(former.level(), Lady::kMostIntimate), .points = -lady.points()};
  for (int level = lady.level(); level < way.level; ++level) way.points = plus(way.points, pointsOf(level));
  const double rate = rateOf(ConfigData::getFemaleHeroMatch(former.id(), former.hero()));
  way.points = std::max<int64_t>(0, way.points);
  // The lower bound of 1 keeps a rate of 0 from dividing by zero. 270 points at a rate of 70 cost
  // 11571, which the next line cuts to 11500.
  way.gold = static_cast<int64_t>(static_cast<double>(way.points) * kGold / std::max(1.0, rate));
  if (way.gold > kFull) way.gold -= way.gold % kFull;
  return way;
}

Childhood childhood(const Lady& lady, int64_t now) {
  constexpr double kYears = 17;
  const int64_t needed = std::max<int64_t>(0, lady.row["hero_son_born_need_ts"].whole());
  const int64_t lived = std::max<int64_t>(0, now - lady.row["born_startts"].whole());
  // A grown child stops at the needed time, and its percentage is of 17 years: 7200 needed gives
  // year 3 and about 11.8. Before that it is the share of the running year: 5400 lived gives year
  // 2 and 50.
  if (lived >= needed) return {needed / kYear + 1, std::min(100.0, 100 * static_cast<double>(needed) / kYears / kYear), true};
  return {lived / kYear + 1, 100 * static_cast<double>(lived % kYear) / kYear, false};
}
