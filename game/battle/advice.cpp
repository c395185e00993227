#include "game/battle/advice.h"

#include <optional>

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/player/bonuses.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/player/tech.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"

namespace {

constexpr float kSize = 24;
constexpr Color kPlain{255, 255, 205};

// Who or what falls short of what was expected.
struct Shortfall {
  Json hero{};                                             // the first of them
};
using Found = std::optional<Shortfall>;

Found firstHero(const std::function<bool(const Hero&)>& falls) {
  for (const int id : HeroOperate::ids(Duty::Army))
    if (const Hero hero = HeroOperate::getHeroByHid(id); falls(hero)) return Shortfall{hero.row};
  return {};
}
Found when(bool falls) { return falls ? Found(Shortfall{}) : std::nullopt; }

int64_t worn(const Hero& hero, const std::function<int64_t(const Gear&)>& worth) {
  int64_t sum = 0;
  const Json gear = Uinfo::getInfoFromLocal(InfoType::EQUIP, hero.id());
  for (const Json& piece : gear) sum += worth(Gear{piece});
  return sum;
}
int64_t skills(const Gear& piece) {
  int64_t sum = 0;
  for (const GearSkill& skill : piece.skills()) sum += skill.level;
  return sum;
}

struct Wanted {
  int type, level;
};
Wanted techOf(const Json& row) {                           // "1|type|level"
  const auto set = numbers<3>(row["button_param_set"].text(), '|');
  return {asInt(set[1]), asInt(set[2])};
}
Found lacksTech(const Json& row, int64_t) {
  const auto [type, level] = techOf(row);
  return when(Tech::of(Uinfo::getMaxTidByTtype(type)).level() < level);
}
Found lowQuality(const Json&, int64_t quality) {
  constexpr int kCounts = 3;                               // nobody breaks the limits of a lesser hero
  return firstHero([=](const Hero& hero) { return hero.quality() >= kCounts && hero.quality() < quality; });
}

void toTech(const Json& row, const Json&) {
  const auto [type, level] = techOf(row);
  openDialog("ModTech", 1, type, level);
}

// What the configuration can expect, how it is checked, and where it is mended.
struct Expectation {
  std::string_view element;
  Found (*check)(const Json& row, int64_t expected);
  void (*mend)(const Json& row, const Json& hero);
};
const Expectation kExpectations[] = {
    {"hope_soldierrowlv1", lacksTech, toTech},
    {"hope_captainlv1", lacksTech, toTech},
    {"hope_soldierrowlv2", lacksTech, toTech},
    {"hope_captainlv2", lacksTech, toTech},
    {"hope_herolv", [](const Json&, int64_t level) { return firstHero([=](const Hero& hero) { return hero.level() < level; }); }, nullptr},
    {"hope_heroquality1", lowQuality, [](const Json&, const Json& hero) { openDialog("HeroBreak", hero); }},
    {"hope_heroquality2", lowQuality, nullptr},
    {"hope_equip",
     [](const Json&, int64_t quality) { return when(firstHero([=](const Hero& hero) { return worn(hero, &Gear::quality) < quality; }).has_value()); },
     [](const Json&, const Json&) { openDialog("EquipComb"); }},
    {"hope_washequip",
     [](const Json&, int64_t level) { return when(firstHero([=](const Hero& hero) { return worn(hero, skills) < level; }).has_value()); },
     [](const Json&, const Json&) { openDialog("ModWash"); }},
    {"hope_guoqilv",
     [](const Json&, int64_t level) {
       int64_t sum = 0;
       const Json weapons = Uinfo::getInfoFromLocal(InfoType::WEAPON);
       for (const Json& weapon : weapons) sum = plus(sum, weapon["lv"].whole());
       return when(sum < level);
     },
     [](const Json&, const Json&) { openDialog("WeaponMod"); }},
    {"hope_officelv", [](const Json&, int64_t level) { return when(Uinfo::getOfficeLv() < level); },
     [](const Json&, const Json&) { openDialog("StateOfficeUp"); }},
    {"hope_washhero", [](const Json&, int64_t wash) { return firstHero([=](const Hero& hero) { return hero.row["wash_inc"].whole() < wash; }); },
     [](const Json&, const Json& hero) { openDialog("HeroWash", Hero{hero}.id()); }},
};

// "武将|%c#255,204,0|的等级偏低": the colour of a piece stands behind it, and %c is whom it is about.
Runs textOf(const std::string& text, const Run& about) {
  constexpr std::string_view kWhom = "%c";
  if (const size_t at = text.find(kWhom); at != text.npos)
    return textOf(text.substr(0, at), about) + Runs{about} + textOf(text.substr(at + kWhom.size()), about);
  Runs all;
  for (const std::string& piece : fields(text)) {
    const std::vector<std::string> parts = fields(piece, '#');
    if (parts.empty() || parts[0].empty()) continue;       // the colour of whom it is about
    const std::vector<int64_t> ink = numbers(parts.size() > 1 ? parts[1] : "");
    const auto part = [&ink](size_t place) { return Json(ink[place]).as<uint8_t>(); };
    all.push_back(RTE(parts[0], kSize, ink.size() == 3 ? Color{part(0), part(1), part(2)} : kPlain));
  }
  return all;
}

Run aboutWhom(int64_t expected, const Json& hero) {
  constexpr int64_t kPieces = 6;
  if (hero) return RTE(ConfigData::getHeroName(Hero{hero}.id()), kSize, DarkWindowTxtColorByQua[Hero{hero}.quality()]);
  const int64_t quality = std::min<int64_t>(6, (expected + kPieces - 1) / kPieces);
  return RTE(tr("{1}色装备", {QUA_CLR_STR(quality)}), kSize, DarkWindowTxtColorByQua[quality]);
}

}  // namespace

Advice adviceFor(int mission) {
  const Json hopes = ConfigData::find("strong_hope", mission), all = ConfigData::rows("strong");
  for (const Json& row : all) {
    const int64_t expected = hopes[row["stronghope_ele"].text()].whole();
    const auto* const expectation = std::ranges::find(kExpectations, row["stronghope_ele"].text(), &Expectation::element);
    if (expected <= 0 || expectation == std::end(kExpectations)) continue;
    const Found found = expectation->check(row, expected);
    if (!found) continue;
    const Json hero = found->hero;
    Advice advice{.text = textOf(row["desc"].text(), aboutWhom(expected, hero))};
    if (expectation->mend) {
      advice.button = row["button_name"].text();
      advice.go = [mend = expectation->mend, row, hero] { mend(row, hero); };
    }
    return advice;
  }
  return {.text = runs("请您再接再厉！", {kPlain}, {}, kSize)};
}
