#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// clang-format off
namespace ABILITY_TYPE {
enum Id : int {
  ABILITY_TYPE_ATK = 10, ABILITY_TYPE_DEF = 20, ABILITY_TYPE_BLOOD_ONE_COLOUM = 30, ABILITY_TYPE_BLOOD_4_COLOUM = 40,
  ABILITY_TYPE_FORCIABLE_ATK = 50, ABILITY_TYPE_FORCIABLE_DEF = 60, ABILITY_TYPE_FEMALE_FORCIABLE_DEF = 61, ABILITY_TYPE_EXTRA_INC = 100
};
}
// clang-format on

// What a hero gains by a lady, a robe or a child. Kinds are ABILITY_TYPE.
struct Ability {
  int type = 0;
  int64_t value = 0;
  bool operator==(const Ability&) const = default;
};
using Abilities = std::vector<Ability>;                    // by kind

namespace ConfigData {
Abilities getFemaleHeroBaseAbility(int lady, int quality);
Abilities getFemaleHeroExtraAbility(int lady, int quality);   // for the hero she strengthens
Abilities getFemaleHeroMixAbility(int lady, int quality);  // both together
bool hasFmealeHeroBaseExtraInc(int lady, int quality);     // whether she raises the aptitude
Ability getHeroSonBaseAbility(int son);
Abilities getSkinAddInfo(int skin);
Abilities combineForceDef(Abilities);                      // adds her forcible defence to the hero's
}  // namespace ConfigData

// As the player reads them: only what is above 0, aptitude in its own unit.
Abilities shownAbilities(const Abilities&, size_t most = 3);
std::vector<std::string> abilityLines(const Abilities&, size_t most = 3);   // "攻击+120"

namespace ConfigData {
std::string getAbilityDesc(int kind);                      // "攻击加成"; "" for a kind without a name
std::string getAbilityDescByType(int kind, double value);  // "攻击+120"
std::string getPropertyDetail(int kind, double value);     // "【基础】攻击+120"; both are "" for a kind without a text

std::vector<std::string> getEquipProps(const Json& equipment);   // "统+6", "防御+120"
std::string getEquipPropStr(const Json& equipment);        // the same in one line
std::string getWashPropStr(int type, int level);           // "攻击+20"
std::string getSeasonTreasureWashPropStr(int type, int level);

std::string getMainPropertyString(const Json& book);       // the same of a book, at its level
bool isBookSkillUnLight(int hero, int skill, const Json& books);   // whether the hero's books, by their places, lack what the skill needs

// What a season treasure does: its two kinds of attributes, and the skills that it has been washed to.
struct TreasureSkill {
  int type = 0, level = 0;
};
struct TreasureProps {
  std::vector<std::string> main{}, season{};
  std::vector<TreasureSkill> skills{};
};
std::string getSeasonAddDesc(const Json& ability, int season, int troop = 0);
TreasureProps getSeasonTreasurePropStr(const Json& treasure, int season, int troop = 0);   // of another troop than it serves: "(未激活)"
}  // namespace ConfigData
