/*
 * Computes what a hero's attack, defence and soldiers grow by with each level, and how strong he
 * is in total. The growth functions share grownBy() and differ in their source: configured
 * averages, the highest possible washing, or the hero's own record. They split the total into a
 * base at the plain quality and a share for the quality above it. Aptitude given by ladies and
 * robes comes in separately, because it is rounded value by value.
 */
#include "game/player/hero_growth.h"

#include <numeric>

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/player/lady.h"

namespace {

// Washing is counted in ten-thousandths: a wash_inc of 5000 makes washed 0.5, and extra aptitude
// then counts 1.5 times.
constexpr double kUnit = 1000, kTotal = 10000, kWashed = 10000;

// What a value grows by with each level. Extra: aptitude that lies in no single value.
double grownBy(double aptitude, double quality, double extra) { return (aptitude * (quality + 2) + extra) / kUnit; }
// An aptitude of 1000 without extra grows by 1000 * 3 / 1000 = 3 at this quality and by 6 at
// quality 4, so 3 of the 6 are owed to quality.
constexpr double kPlain = 1;                               // the quality that everybody has; what lies above it is told apart

// The hero's own value goes before that of the configuration, which stands in when he has none.
double aptitudeOf(const Json& hero, const Json& row) { return (hero["h_extra_inc_v"] ? hero["h_extra_inc_v"] : row["h_extra_inc"]).real(); }

}  // namespace

double GivenAptitude::sum() const { return std::accumulate(lady.begin(), lady.end(), 0.0) + std::accumulate(robes.begin(), robes.end(), 0.0); }

// Attack and defence take the middle of their configured range. With both at 900, a total of 2700,
// extra 500 and quality 3, each is (900 * 5 + 500) / 1000 = 5. All is (2700 * 5 + 1500) / 1000 =
// 15, as the extra counts once for each of the three values.
Growth ConfigData::getHeroInitInc(int hero) {
  const Json info = row("hero", hero);
  const double quality = Hero{info}.quality(), extra = info["h_extra_inc"].real(), total = info["h_total_inc"].real() * kTotal;
  const auto attack = static_cast<double>(rounded((info["h_atk_min_inc"].real() + info["h_atk_max_inc"].real()) / 2));
  const auto defence = static_cast<double>(rounded((info["h_def_min_inc"].real() + info["h_def_max_inc"].real()) / 2));
  Growth growth{.attack = rounded(grownBy(attack, quality, extra)),
                .defence = rounded(grownBy(defence, quality, extra)),
                .all = rounded(grownBy(total, quality, extra * 3)),
                .base = rounded(grownBy(total, kPlain, extra * 3))};
  growth.quality = growth.all - growth.base;
  // Soldiers take what is left, so that the three rounded values add up to all: 15 - 5 - 5 = 5.
  growth.soldiers = growth.all - growth.attack - growth.defence;
  return growth;
}

Growth ConfigData::getHeroMaxInc(const Json& hero, const GivenAptitude& given) {
  const Hero who{hero};
  const int id = who.id();
  const Json info = row("hero", id);
  // getMostWash() gives 30000 for quality 4, so washed is 3 and the extra aptitude counts four
  // times.
  const double quality = std::clamp(who.quality(), 1, 6), washed = static_cast<double>(getMostWash(who.quality())) / kWashed;
  const double extra = aptitudeOf(hero, info) - given.sum(), total = info["h_total_inc"].real() * kTotal;
  // Soldiers are highest when attack and defence are lowest. Each value is thus a maximum of its
  // own, and the three together may exceed all.
  const double least = info["h_atk_min_inc"].real() + info["h_def_min_inc"].real();
  Growth growth{.attack = rounded(grownBy(info["h_atk_max_inc"].real(), quality, extra * (1 + washed))),
                .defence = rounded(grownBy(info["h_def_max_inc"].real(), quality, extra * (1 + washed))),
                .soldiers = rounded(grownBy(total - least, quality, extra * (1 + washed))),
                .all = rounded(grownBy(total, quality, extra * 3 * (1 + washed))),
                .base = rounded(grownBy(total, kPlain, extra * 3)),
                .quality = rounded((total * (quality - kPlain) + 3 * extra * washed) / kUnit)};
  // Every lady's value is rounded by itself. With 200 and washed 3, each of the three gains 0.8,
  // so 1, while all gains 2.4, so 2, and quality 1.8, so 2.
  for (const double value : given.lady) {
    const int64_t each = rounded(value * (1 + washed) / kUnit);
    growth.attack += each;
    growth.defence += each;
    growth.soldiers += each;
    growth.all += rounded(3 * value * (1 + washed) / kUnit);
    growth.base += rounded(value * 3 / kUnit);
    growth.quality += rounded(3 * value * washed / kUnit);
  }
  for (const double value : given.robes) growth.base += rounded(value * 3 / kUnit);
  return growth;
}

// Quality 0 stands for the hero's own; any other shows him as he would grow at that quality.
Growth ConfigData::std_getHeroInc(const Json& hero, const GivenAptitude& given, int quality) {
  const int id = Hero{hero}.id();
  const double shown = quality ? quality : Hero{hero}.quality(), washed = hero["wash_inc"].real() / kWashed;
  // The given aptitude is taken out of the extra here, because the loop below adds it back value
  // by value; left in, it would count twice.
  const double extra = aptitudeOf(hero, row("hero", id)) - given.sum();
  const double attack = hero["h_atk_inc_v"].real(), defence = hero["h_def_inc_v"].real(), soldiers = hero["h_blood_inc_v"].real();
  const auto now = [&](double aptitude) { return grownBy(aptitude, shown, extra * (1 + washed)); };
  int64_t each = 0, base = 0;                              // what ladies and robes add: to each of the three, and at the plain quality
  for (const std::vector<double>* values : {&given.lady, &given.robes})
    for (const double value : *values) {
      each += rounded(value * (1 + washed) / kUnit);
      base += rounded(value * 3 / kUnit);
    }
  // Rounded once over the sum, so it can differ by a little from the sum of the separately rounded
  // values.
  const int64_t all = rounded(now(attack) + now(defence) + now(soldiers));
  const int64_t plain = rounded(grownBy(attack + defence + soldiers, kPlain, extra * 3));
  // The given share of quality is only what washing adds to it, and it never falls below 0.
  Growth growth{.attack = rounded(now(attack)) + each,
                .defence = rounded(now(defence)) + each,
                .all = all + 3 * each,
                .base = plain + base,
                .quality = all - plain + std::max<int64_t>(0, rounded(3 * given.sum() * washed / kUnit))};
  // Comes last, since it needs the other fields: soldiers absorb the rounding, so that the three
  // values equal base and quality together.
  growth.soldiers = growth.quality + growth.base - growth.attack - growth.defence;
  return growth;
}

// The extra aptitude is taken whole, with nothing told apart for ladies or robes. The total comes
// from the hero's own record and is used as it is, while the configured one is multiplied by
// kTotal first.
Growth ConfigData::std_getHeroIncWithoutFemale(const Json& hero) {
  const double attack = hero["h_atk_inc_v"].real(), defence = hero["h_def_inc_v"].real(), total = hero["h_total_inc"].real();
  const double extra = aptitudeOf(hero, row("hero", Hero{hero}.id())), washed = 1 + hero["wash_inc"].real() / kWashed;
  // Parts says how many values the aptitude covers: 1 for a single one, 3 for the total, which
  // holds the extra three times.
  const auto now = [&](double aptitude, int parts = 1) { return rounded(grownBy(aptitude, Hero{hero}.quality(), extra * parts * washed)); };
  Growth growth{.attack = now(attack), .defence = now(defence), .all = now(total, 3), .base = rounded(grownBy(total, kPlain, extra * 3))};
  growth.soldiers = growth.all - growth.attack - growth.defence;
  growth.quality = growth.all - growth.base;
  return growth;
}

// Washing plays no part here. The extra is missing from quality because it is the same at each
// quality and cancels out when base is subtracted. All is the sum of three rounded values, so it
// may differ slightly from base plus quality.
Growth ConfigData::getFamousHeroInc(const Json& hero) {
  const double attack = hero["h_atk_inc_v"].real(), defence = hero["h_def_inc_v"].real(), soldiers = hero["h_blood_inc_v"].real();
  const double extra = aptitudeOf(hero, row("hero", Hero{hero}.id())), quality = Hero{hero}.quality(), all = attack + defence + soldiers;
  const auto now = [&](double aptitude) { return rounded(grownBy(aptitude, quality, extra)); };
  return {.attack = now(attack),
          .defence = now(defence),
          .soldiers = now(soldiers),
          .all = now(attack) + now(defence) + now(soldiers),
          .base = rounded(grownBy(all, kPlain, extra * 3)),
          .quality = rounded(all * (quality - kPlain) / kUnit)};
}

int64_t ConfigData::getMostWash(int quality) {
  constexpr int64_t kSteps[] = {0, 0, 1, 2, 3, 5, 7};
  // Qualities outside 1 to 6 count as the nearest of them; quality 1 can't be washed at all and
  // gives 0.
  return kSteps[std::clamp(quality, 1, 6)] * static_cast<int64_t>(kWashed);
}

ConfigData::Force ConfigData::forceOf(const Json& hero) {
  const auto of = [&](const char* field) { return hero[field].real(); };
  // Rises ever more slowly towards 1 and is one half where value equals half. With h_b 500 and
  // h_control 800 the attack factor is 1 + 0.45 * 0.5 * 1.5 = 1.3375.
  const auto part = [](double value, double half) { return value / (value + half); };
  // Storm is worth 2.7 a point up to 2000 and 2 a point above: 2500 gives 5400 + 1000 = 6400.
  const double storm = of("h_storm"), full = 2000;
  return {.attack = of("h_atk") * Force::kAttack * (1 + 0.45 * part(of("h_b"), 500) * (1 + part(of("h_control"), 800))) +
                    2.7 * std::min(storm, full) + 2 * std::max(0.0, storm - full),
          .defence = of("h_def") * Force::kDefence + 5.02 * of("h_guard") + 3.35 * of("h_female_fdef"),
          .soldiers = of("h_blood_max") * (1 + 0.25 * part(of("h_a"), 600) * (1 + part(of("h_strong"), 600)))};
}

int64_t ConfigData::getHeroForce(const Json& hero) {
  const Force force = forceOf(hero);
  // The fraction is dropped before rounding, so 1234.9 becomes 1234.
  return rounded(std::floor(force.attack + force.defence + force.soldiers));
}

// A plain weighted sum, independent of forceOf(): 1000 soldiers, 100 h_atk and 50 h_def give 1000
// + 300 + 200 = 1500.
double ConfigData::getHeroBattleForce(const Json& hero) {
  double force = hero["h_blood_max"].real();
  for (const char* field : {"h_atk", "h_fatk"}) force += 3 * hero[field].real();
  for (const char* field : {"h_def", "h_fdef", "h_female_fdef"}) force += 4 * hero[field].real();
  return force;
}

// A lady bound to a hero is measured by another ability and a higher threshold than a free one;
// both choices hang on isBound and must stay together. Without a lady or a quality the answer is
// false.
bool ConfigData::isHigherFemaleHero(int lady, int quality) {
  constexpr int kOfBound = 2667, kOfFree = 1500;
  if (!lady || !quality) return false;
  const bool isBound = Lady{getFemaleHeroInfo(lady)}.favourite() != 0;
  const Json abilities = row("female_hero_ability", lady, quality);
  const Json aptitude = find("hero_common_ability", abilities[isBound ? "add_id_sp_inc" : "add_id"].whole(), ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC);
  return aptitude["add_value"].whole() >= (isBound ? kOfBound : kOfFree);
}

// A lady bound to nobody suits every hero, a bound one only her own.
bool ConfigData::checkFheroSpecial(int hero, int lady) {
  const int64_t boundTo = Lady{getFemaleHeroInfo(lady)}.favourite();
  return boundTo == 0 || boundTo == hero;
}
