#include "game/heroes/hero_cells.h"

#include "engine/ui/layout.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/player/hero_operate.h"
#include "game/player/own_growth.h"
#include "game/player/portraits.h"
#include "game/ui/colors.h"

namespace {

void drawGrowth(const Widget& cell, const Growth& growth, int quality) {
  cell["lbl_base"].text(std::to_string(growth.base));
  cell["lbl_qua"].show(growth.quality > 0).text(fmt::format("+{}", growth.quality)).color(Colors::hero(quality));
  cell["lbl_atk"].text(std::to_string(growth.attack));
  cell["lbl_def"].text(std::to_string(growth.defence));
  cell["lbl_blood"].text(std::to_string(growth.soldiers));
}

}  // namespace

HeroCells::HeroCells(const Widget& widget, Fn changed) : button(widget) {
  button.onTap([this, changed = std::move(changed)] {
    showsGrowth = !showsGrowth;
    layouts::setStyle(*button.node(), showsGrowth ? "button-green" : "button-wood");
    changed();
  });
}

void HeroCells::draw(const Widget& cell, const Hero& hero) const {
  const int quality = hero.quality();
  drawHero(cell, faceOf(hero));
  cell["qua"].show();
  setMightIconByHeroType(cell["portrait"], hero.row);
  cell["name"].text(nameWithLevel(faceOf(hero))).color(Colors::hero(quality));
  cell["duty"].show(hero.duty() > Duty::Army).picture(getHeroTypeIconPath(static_cast<int>(hero.duty())));
  cell["new"].show(hero.row["isNew"].flag());
  cell["chosen"].hide();
  cell["seal"].show(!showsGrowth);
  cell["pnl_inc"].show(showsGrowth);
  if (showsGrowth) drawGrowth(cell, ConfigData::std_getHeroInc(hero.row), quality);
}

void HeroCells::see(int hero) {
  Json row = HeroOperate::getHeroByHid(hero).row;
  if (!row["isNew"]) return;
  row.remove("isNew");
  HeroOperate::replaceOneHero(row);
}

void HeroCells::drawEmpty(const Widget& cell, bool isOpen) {
  drawHero(cell, {.portrait = isOpen ? "ui_hp/button/btn_053.png" : "ui_hp/button/btn_055.png"});
  for (const char* part : {"qua", "seal", "mighty", "pnl_inc", "duty", "new", "chosen"}) cell[part].hide();
  cell["name"].text("");
  cell.onTap([] {});
}
