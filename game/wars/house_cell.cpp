/*
 * Fills one cell of a list of houses from the house's row of the configuration, and falls back to
 * a stock icon and the name for free ground when rule() finds none; isOuter alone decides the tag.
 */
#include "game/wars/house_cell.h"

#include "game/ui/colors.h"
#include "game/ui/runs.h"

void drawHouse(const Widget& cell, const House& house) {
  constexpr Color kText = DarkWindowTxtColor::CUSTOM;
  constexpr float kSize = 22;
  const Json rule = house.rule();
  cell["img_kind"].picture(house.isOuter ? "look/tag-red.png" : "look/tag-blue.png");
  cell["lbl_kind"].text(tr(house.isOuter ? "外部建筑" : "内部建筑"));
  cell["icon"].picture(rule ? rule["icon"].text() : "ui_hp/icon/icon_070.png");
  cell["name"].text(rule ? trDb(rule["name"]).text() : tr("空地"));
  write(cell["pnl_desc"], runs(rule["desc"].text(), {kText, Colors::HexToRGB2(rule["color"].text()), kText}, {rule["value"]}, kSize));
}
