#include "game/heroes/hero_face.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/player/hero_operate.h"

HeroFace faceOf(const Hero& hero) {
  return {.id = hero.id(),
          .level = hero.level(),
          .quality = hero.quality(),
          .troop = hero.troop(),
          .name = ConfigData::getHeroName(hero.id()),
          .portrait = getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id()))};
}

HeroFace faceOfMonster(int id) {
  const Hero known{ConfigData::row("monst", id)};
  return {.id = id,
          .level = known.level(),
          .quality = known.quality(),
          .troop = known.troop(),
          .name = ConfigData::getHeroName(id),
          .portrait = getHeroImagePath(id)};
}

void drawHero(const Widget& cell, const HeroFace& hero, HeroLook look) {
  cell["face"].picture(hero.portrait).grey(look.grey);
  cell["qua"].picture(getGeneralTxBgByQua(hero.quality));
  if (cell.has("seal")) cell["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop));
  if (cell.has("lbl_lv")) cell["lbl_lv"].text(tr("Lv.{1}", {hero.level}));
  if (cell.has("lbl_name")) cell["lbl_name"].text(hero.name);
}
