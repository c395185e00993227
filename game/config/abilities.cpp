#include "game/config/abilities.h"

#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/texts.h"

using namespace ABILITY_TYPE;

namespace {

Abilities abilitiesOf(const Json& id) {
  Abilities list;
  if (!id.flag()) return list;
  const Json all = ConfigData::rows("hero_common_ability", id.whole());
  for (const Json& row : all) list.push_back({row["add_type"].as<int>(), row["add_value"].whole()});
  return list;
}

Abilities merged(Abilities list, const Abilities& more) {
  for (const Ability& each : more) {
    const auto same = std::ranges::find(list, each.type, &Ability::type);
    if (same != list.end())
      same->value += each.value;
    else
      list.push_back(each);
  }
  std::ranges::stable_sort(list, {}, &Ability::type);
  return list;
}

// The one that is raised, as a wash raises only one.
std::string washText(std::string_view table, int type, int level) {
  const Json wash = ConfigData::row(table, type, level);
  int64_t value = 0;
  for (const char* column : {"w_atk", "w_def", "w_blood", "w_storm", "w_guard", "w_strong", "w_control", "w_atk_castle_atk", "w_atk_castle_def"})
    if (wash[column].whole() > 0) value = wash[column].whole();
  return tr("{1}+{2}", {wash["w_name"], value});
}

const char* valueText(int kind) {
  switch (kind) {
    case ABILITY_TYPE_ATK: return "攻击+{1}";
    case ABILITY_TYPE_DEF: return "防御+{1}";
    case ABILITY_TYPE_BLOOD_ONE_COLOUM:
    case ABILITY_TYPE_BLOOD_4_COLOUM: return "兵力+{1}";
    case ABILITY_TYPE_FORCIABLE_ATK: return "强攻+{1}";
    case ABILITY_TYPE_FORCIABLE_DEF:
    case ABILITY_TYPE_FEMALE_FORCIABLE_DEF: return "强防+{1}";
    default: return "";
  }
}
std::string number(double value) { return fmt::format("{:.14g}", value); }

// asked: the skills that wait for this answer. One that needs itself stays unlit.
bool unlit(int hero, int skill, const Json& books, std::vector<int> asked) {
  if (std::ranges::count(asked, skill)) return true;
  asked.push_back(skill);
  const Json row = ConfigData::rows("military_books_ability", skill).el(1);
  if (row["female_hero"].whole()) return false;
  if (row["hid"].whole() && row["hid"].whole() != hero) return true;
  if (row["soldier"].whole() && row["soldier"].whole() != ConfigData::row("hero", hero)["h_military"].whole()) return true;
  const int needed = row["mb_ability_id_need"].as<int>();
  if (!needed || rows::find(books.el(1)["extra"], "extra_ability_id", needed)) return false;
  return !rows::find(books.el(2)["extra"], "extra_ability_id", needed) || unlit(hero, needed, books, std::move(asked));
}

}  // namespace

Abilities ConfigData::getFemaleHeroBaseAbility(int lady, int quality) { return abilitiesOf(find("female_hero_ability", lady, quality)["add_id"]); }

Abilities ConfigData::getFemaleHeroExtraAbility(int lady, int quality) {
  const Json ids = find("female_hero_ability", lady, quality);
  return merged(abilitiesOf(ids["add_id_sp"]), abilitiesOf(ids["add_id_sp_inc"]));
}

Abilities ConfigData::getFemaleHeroMixAbility(int lady, int quality) {
  return merged(getFemaleHeroBaseAbility(lady, quality), getFemaleHeroExtraAbility(lady, quality));
}

bool ConfigData::hasFmealeHeroBaseExtraInc(int lady, int quality) {
  return std::ranges::count(getFemaleHeroBaseAbility(lady, quality), ABILITY_TYPE_EXTRA_INC, &Ability::type) > 0;
}

Ability ConfigData::getHeroSonBaseAbility(int son) {
  const Abilities list = abilitiesOf(row("hero_son", son)["add_id"]);
  return list.empty() ? Ability() : list.front();
}

Abilities ConfigData::getSkinAddInfo(int skin) { return abilitiesOf(find("hero_skin_ability", skin)["add_id"]); }

Abilities ConfigData::combineForceDef(Abilities list) {
  const auto own = std::ranges::find(list, ABILITY_TYPE_FORCIABLE_DEF, &Ability::type);
  const auto hers = std::ranges::find(list, ABILITY_TYPE_FEMALE_FORCIABLE_DEF, &Ability::type);
  if (own != list.end() && hers != list.end() && own->value > 0 && hers->value > 0) own->value += std::exchange(hers->value, 0);
  return list;
}

Abilities shownAbilities(const Abilities& list, size_t most) {
  Abilities shown;
  for (const auto& [type, value] : list) {
    const int64_t inUnits = type == ABILITY_TYPE_EXTRA_INC ? (value * 3 + 500) / 1000 : value;
    if (inUnits > 0 && shown.size() < most) shown.push_back({type, inUnits});
  }
  return shown;
}

std::vector<std::string> abilityLines(const Abilities& list, size_t most) {
  std::vector<std::string> lines;
  for (const auto& [type, value] : shownAbilities(list, most)) lines.push_back(tr("{1}+{2}", {ABILITY_NAME(type), value}));
  return lines;
}

std::string ConfigData::getAbilityDesc(int kind) {
  constexpr std::pair<int, const char*> kNames[] = {
      {10, "攻击"},          {11, "攻击加成"},      {20, "防御"},          {21, "防御加成"},      {30, "单排兵力"},      {40, "兵力"},
      {41, "兵力加成"},      {50, "强攻"},          {51, "强攻加成"},      {60, "强防"},          {61, "女将强防"},      {80, "闪避"},
      {90, "暴击"},          {91, "暴击伤害"},      {92, "抗暴击伤害"},    {93, "抗暴击率"},      {100, "资质"},         {110, "武将兵排数"},
      {120, "破防"},         {130, "伤害加成"},     {131, "伤害减免"},     {161, "减少步兵伤害"}, {162, "减少弓兵伤害"}, {163, "减少骑兵伤害"},
      {171, "增加步兵伤害"}, {172, "增加弓兵伤害"}, {173, "增加骑兵伤害"}, {200, "攻城"},         {210, "守城"}};
  const auto found = std::ranges::find(kNames, kind, &std::pair<int, const char*>::first);
  return found == std::end(kNames) ? "" : tr(found->second);
}

std::string ConfigData::getAbilityDescByType(int kind, double value) { return tr(valueText(kind), {number(value)}); }

std::string ConfigData::getPropertyDetail(int kind, double value) {
  const std::string text = getAbilityDescByType(kind, value);
  return text.empty() ? "" : tr("【基础】{1}", {text});
}

std::string ConfigData::getMainPropertyString(const Json& book) {
  const Json main = row("military_books_ability_value", book["main_ability_id"].whole(), book["main_ability_quality"].whole());
  const int64_t level = book["lv"].whole();
  const double rate = level > 0 ? row("military_books_upgrade", level)["value_add_rate"].real() / 10000 : 0;
  return getPropertyDetail(main["mb_ability_value_type"].as<int>(), main["value"].real() * (1 + rate));
}

std::vector<std::string> ConfigData::getEquipProps(const Json& equipment) {
  constexpr std::pair<const char*, const char*> kProps[] = {
      {"e_a", "统+{1}"}, {"e_b", "勇+{1}"}, {"e_atk", "攻击+{1}"}, {"e_def", "防御+{1}"}, {"e_blood", "兵力+{1}"}};
  std::vector<std::string> props;
  for (const auto& [field, label] : kProps)
    if (equipment[field].real() > 0) props.push_back(tr(label, {equipment[field].text()}));
  return props;
}

std::string ConfigData::getEquipPropStr(const Json& equipment) { return fmt::format("{}", fmt::join(getEquipProps(equipment), " ")); }
std::string ConfigData::getWashPropStr(int type, int level) { return washText("wash", type, level); }
std::string ConfigData::getSeasonTreasureWashPropStr(int type, int level) { return washText("talisman_wash", type, level); }

bool ConfigData::isBookSkillUnLight(int hero, int skill, const Json& books) { return hero && books && unlit(hero, skill, books, {}); }

std::string ConfigData::getSeasonAddDesc(const Json& ability, int season, int troop) {
  const int64_t required = ability["season_require"].whole(), serves = ability["soldier"].whole();
  if (required > 0 && required == season) return ability["season_desc"].text();
  return ability["desc"].text() + (troop && serves > 0 && serves != troop ? tr("(未激活)") : "");
}

ConfigData::TreasureProps ConfigData::getSeasonTreasurePropStr(const Json& treasure, int season, int troop) {
  TreasureProps props;
  const auto texts = [&](const char* field) {
    std::vector<std::string> list;
    for (const std::string& entry : fields(treasure[field].text(), ','))
      list.push_back(getSeasonAddDesc(row("season_talisman_ability", Json(fields(entry + "|")[0]).whole()), season, troop));
    return list;
  };
  props.main = texts("e_main_ability");
  props.season = texts("e_season_ability");
  for (const char* field : {"e_extra_ability", "e_secret_ability"}) {
    for (const std::string& entry : fields(treasure[field].text(), ',')) {
      const auto [skill, level] = numbers<2>(entry, '|');
      props.skills.push_back({asInt(skill), asInt(level)});
    }
  }
  return props;
}
