#include "game/heroes/hero_values.h"

#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/player/bonuses.h"
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "game/player/towns.h"
#include "game/ui/message_manager.h"

namespace {

int64_t buffed(int buff, const Json& value) {
  constexpr double kWhole = 10000;
  return rounded(std::floor(std::max(0., static_cast<double>(Uinfo::getUserBuff(buff))) * value.real() / kWhole));
}
template <int building> int64_t house(const Json&) { return rounded(std::floor(Uinfo::hasSpecialBuilding(building))); }

constexpr HeroValue kValues[] = {
    {"atk", "攻击:", HeroValue::Number, [](const Json& hero) { return buffed(USER_BUFF_TYPE::HERO_ATK_ADD, Hero{hero}.attack()); }},
    {"def", "防御:", HeroValue::Number, [](const Json& hero) { return buffed(USER_BUFF_TYPE::HERO_DEF_ADD, Hero{hero}.defence()); }},
    {"blood_max", "兵力:"},
    {"storm", "强攻", HeroValue::Number, house<CPT_BUILDING_TYPE::NINE_DRAGON_ROOM>},
    {"guard", "强防", HeroValue::Number, [](const Json& hero) { return rounded(hero["h_female_fdef"].real()); }},
    {"atk_castle_atk", "攻城", HeroValue::Number, house<CPT_BUILDING_TYPE::SIEGE_ROOM>},
    {"atk_castle_def", "守城", HeroValue::Number, house<CPT_BUILDING_TYPE::GUARD_ROOM>},
    {"crit", "暴击", HeroValue::Percent},
    {"dodge", "闪避", HeroValue::Percent},
};

int64_t plain(const HeroValue& value, const Json& hero) { return rounded(hero[fmt::format("h_{}", value.key)].real()); }

}  // namespace

int64_t HeroValue::of(const Json& hero) const { return plain(*this, hero) + (help ? help(hero) : 0); }
std::string HeroValue::text(int64_t value) const {
  return form == Percent ? fmt::format("{}%", static_cast<double>(value) / 100) : std::to_string(value);
}

const HeroValue& heroValue(std::string_view key) {
  return *std::ranges::find_if(kValues, [key](const HeroValue& value) { return value.key == key; });
}

std::vector<HeroChange> changesOf(const Json& before, const Json& now) {
  std::vector<HeroChange> all;
  if (!before || Hero{before}.id() != Hero{now}.id()) return all;
  for (const HeroValue& value : kValues) {
    // Buffs are those of the new value on both sides, so that the toast tells what the hero himself has gained.
    const bool isBuffed = &value <= &heroValue("def");
    const int64_t to = value.of(now), from = isBuffed ? plain(value, before) + value.help(now) : value.of(before);
    if (from != to) all.push_back({&value, from, to});
  }
  return all;
}

void tellChanges(const std::vector<HeroChange>& changes) {
  std::vector<Runs> lines;
  for (const auto& [value, from, to] : changes) {
    const std::string text = fmt::format("{} {}{}", tr(value->title), to > from ? "+" : "-", value->text(std::abs(to - from)));
    lines.push_back({RTE(text, 25, to > from ? Colors::GREEN : Colors::RED)});
  }
  if (!lines.empty()) MessageManager::showRTE_ADV(lines);
}
