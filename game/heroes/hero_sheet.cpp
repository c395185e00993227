#include "game/heroes/hero_sheet.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/heroes/aptitude.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/loyalty.h"
#include "game/ui/colors.h"

namespace {

void drawBar(const Widget& bar, int64_t now, int64_t most, const std::string& text) { bar.percent(percentOf(now, most))["count"].text(text); }

}  // namespace

void drawSheet(const Widget& ui, const Hero& hero, const Growth& growth) {
  constexpr int kBest = 6;
  const int quality = hero.quality();
  const int64_t exp = hero.experience(), next = hero.neededExperience(), loyalty = hero.loyalty();
  ui["figure"].picture(getHeroHeadPath(Hero{ConfigData::row("hero", hero.id())}.picture(), 2));
  ui["aura"].color(QUA_CLR[quality]);
  drawGlory(ui["glory"], quality);
  ui["plate"].picture(fmt::format("look/plate-{}.png", quality));
  ui["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop()));
  ui["name"].text(tr("Lv.{1} {2}", {hero.level(), ConfigData::getHeroName(hero.id())})).color(Colors::hero(quality));
  drawBar(ui["exp"], exp, next, fmt::format("{}/{}", numberFormat(exp), numberFormat(next)));
  drawBar(ui["soldiers"], hero.soldiers(), hero.maxSoldiers(), fmt::format("{}/{}", hero.soldiers(), hero.maxSoldiers()));
  drawBar(ui["loyalty"].show(hero.ofState() && quality == kBest), loyalty, kLoyal, fmt::format("{}/{}", loyalty, kLoyal));
  ui["attack"]["value"].text(tr("攻击:{1}", {hero.attack()}));
  ui["defence"]["value"].text(tr("防御:{1}", {hero.defence()}));
  ui["troops"]["value"].text(tr("兵力:{1}", {hero.maxSoldiers()}));
  drawGrowth(ui["pnl_growth"], growth, quality);
}
