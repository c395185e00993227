#include "game/heroes/fusion.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"

namespace {

// The experience with which a jewel reaches that level.
int64_t startOf(const Jewel& jewel, int level) { return ConfigData::find("hero_star_lv", jewel.quality(), level)["upgrade_exp"].whole(); }
int64_t experience(const Jewel& jewel) { return jewel.row["exp"].whole(); }

int subStep(int level) { return (level - 1) / 3 * 3 + 1; } // the other lines rise at levels 4, 7 and 10

}  // namespace

Fusion::Step Fusion::stepOf(const Jewel& jewel) {
  const int64_t start = startOf(jewel, jewel.level());
  return {experience(jewel) - start, startOf(jewel, jewel.level() + 1) - start};
}

int64_t Fusion::worth(const std::vector<Jewel>& material) {
  int64_t sum = 0;
  for (const Jewel& jewel : material) sum = plus(sum, plus(experience(jewel), jewel.row["self_exp"].whole()));
  return sum;
}

int Fusion::levelWith(const Jewel& jewel, int64_t more) {
  int level = jewel.level();
  while (level < kTopLevel && startOf(jewel, level + 1) <= plus(experience(jewel), more)) ++level;
  return level;
}

std::string Fusion::growth(const JewelLine& line, int from, int to) {
  if (line.kind == JewelLine::Suit) return "";
  const auto at = [&line](int level) {
    return ConfigData::find("hero_star_prop_ability", line.property, line.kind == JewelLine::Sub ? subStep(level) : level);
  };
  const Json before = at(from), after = at(to);
  const auto gain = [&](const char* bound) { return after[bound].whole() - before[bound].whole(); };
  const int64_t least = gain("value_lower_bound");
  return before && after && least != 0 ? propertyRange(line.property, least, std::max(least, gain("value_upper_bound"))) : "";
}

bool Fusion::isPrecious(const Jewel& jewel) {
  constexpr int kGold = 4, kCommonMaterial = 104;
  return jewel.quality() >= kGold && jewel.make() != kCommonMaterial;
}

std::vector<Jewel> Fusion::choose(const Json& bag, const std::set<int>& qualities, int64_t main) {
  std::vector<Jewel> chosen;
  for (const int quality : qualities)
    for (const Json& row : bag)
      if (const Jewel jewel{row}; chosen.size() < kMostMaterial && jewel.quality() == quality && jewel.uid() != main && !jewel.locked())
        chosen.push_back(jewel);
  return chosen;
}

void FusionCourse::begin(bool again) {
  if (now != Rest) return;
  repeats = again;
  stops = false;
  rounds = 1;
  go(Check);
}

void FusionCourse::rest() {
  if (now != Rest) go(Rest);
}

void FusionCourse::ended(bool well) {
  static constexpr Step kOnce[] = {Check, AskAboutGold, Unlock, AskToMelt, Send, Show, Rest};
  static constexpr Step kAgain[] = {Check, Choose, AskToRun, AskAboutGold, Unlock, AskAboutTooMuch, Send, Show, Check};
  if (now == Rest) return;                                 // given up meanwhile
  stops = stops && well;                                   // what went wrong is not told as finished
  if (!well || (now == Show && stops)) return go(Rest);
  if (now == Show) ++rounds;
  const Step* const here = repeats ? std::ranges::find(kAgain, now) : std::ranges::find(kOnce, now);
  go(here[1]);
}

void FusionCourse::go(Step next) {
  now = next;
  order(next);
}
