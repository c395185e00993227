#include "game/heroes/jewel_cell.h"

#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/ui/effects.h"

namespace {

void drawGroove(const Widget& cell, const Groove& groove) {
  constexpr const char* kLight = "general_star";
  const Jewel jewel = groove.jewel();
  cell.picture(groove.open() ? "ui_hp/button/btn_0185.png" : "ui_hp/button/btn_0184.png");
  cell["icon"].show(static_cast<bool>(jewel));
  cell["lv"].text(jewel ? tr("Lv{1}", {jewel.level()}) : "");
  highlight(cell, kLight, static_cast<bool>(jewel));
  if (!jewel) return;
  cell["icon"].picture(getHeroStarIcon(jewel.make()));
  cell[kLight].color(Colors::heroStar(jewel.quality()));
}

}  // namespace

void drawJewel(const Widget& cell, const Jewel& jewel) {
  const int quality = std::max(1, jewel.quality());
  cell["icon"].picture(getHeroStarIcon(jewel.make()));
  if (cell.has("ground")) cell["ground"].picture(getHeroStarQua(quality));
  if (cell.has("qua")) cell["qua"].picture(getItemBgByQua(quality));
  if (cell.has("suit")) cell["suit"].picture(getHeroStarSuitQua(quality)).show(jewel.suit() != 0);
  if (cell.has("lv")) cell["lv"].text(tr("Lv{1}", {jewel.level()}));
  if (cell.has("img_lock")) cell["img_lock"].show(jewel.locked());
  if (cell.has("new")) cell["new"].show(jewel.isNew());
}

void drawGrooves(const Widget& board, const Json& grooves, int chosen) {
  constexpr int kGrooves = 6;
  for (int place = 1; place <= kGrooves; ++place) {
    const Widget cell = board[fmt::format("groove_{}", place)];
    drawGroove(cell, Groove{grooves.el(place)});
    cell["chosen"].show(place == chosen);
  }
}
