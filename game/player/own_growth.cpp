/*
 * Works out the growth of the player's own heroes by gathering what a lady and robes add and
 * passing it to the overloads that take a GivenAptitude. Each extra stays a value of its own in
 * the lists; nothing is summed here.
 */
#include "game/player/own_growth.h"

#include "game/config/abilities.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero_operate.h"
#include "game/player/lady.h"

namespace {

void collect(std::vector<double>& values, const Abilities& abilities) {
  for (const Ability& ability : abilities)
    if (ability.type == ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC) values.push_back(static_cast<double>(ability.value));
}

GivenAptitude givenTo(int hero) {
  GivenAptitude extra;
  if (const Lady lady{FemaleHeroOperate::getFemaleInfoByHid(hero)}) {
    const int id = lady.id(), quality = lady.quality();
    collect(extra.lady, ConfigData::getFemaleHeroBaseAbility(id, quality));
    // The base ability counts for whichever hero has the lady, this second one only when he is her
    // favourite.
    if (lady.favourite() == hero) collect(extra.lady, ConfigData::getFemaleHeroExtraAbility(id, quality));
  }
  for (const Json& robe : HeroOperate::getOwnedSkinByHid(hero)) collect(extra.robes, ConfigData::getSkinAddInfo(Skin{robe}.id()));
  return extra;
}

}  // namespace

Growth ConfigData::getHeroMaxInc(const Json& hero) { return getHeroMaxInc(hero, givenTo(Hero{hero}.id())); }
Growth ConfigData::std_getHeroInc(const Json& hero, int quality) { return std_getHeroInc(hero, givenTo(Hero{hero}.id()), quality); }
