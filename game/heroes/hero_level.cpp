#include "game/heroes/hero_level.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"

HeroLevel HeroLevel::of(const Hero& hero) {                // whatever the server has sent, levels can be counted up from there
  constexpr int64_t kMost = 1'000'000'000'000;
  return {hero.quality(), std::clamp<int>(hero.level(), 0, UserConfig::MAX_LEVEL), std::clamp<int64_t>(hero.experience(), 0, kMost)};
}

int64_t HeroLevel::need() const { return ConfigData::find("lv_hero", quality, level)["hero_exp"].whole(); }

double HeroLevel::percent() const {
  const int64_t full = need();
  return full > exp ? percentOf(exp, full) : 100;
}

HeroLevel HeroLevel::after(int64_t more, int most) const {
  HeroLevel next = *this;
  next.exp = plus(exp, more);
  for (int64_t full = next.need(); full > 0 && next.exp > full; full = next.need()) {
    if (next.level >= most) {
      next.exp = full;
      return next;
    }
    next.exp -= full;
    ++next.level;
  }
  return next;
}

int64_t HeroLevel::room(int most) const {
  int64_t sum = 0;
  for (HeroLevel each{quality, level}; each.level <= std::min<int>(most, UserConfig::MAX_LEVEL); ++each.level) sum = plus(sum, each.need());
  return std::max<int64_t>(0, sum - exp);
}
