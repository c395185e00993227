/*
 * Draws the board of prizes, runs the light to the one that was won, and lets several prizes fly
 * in one by one. prizeCell() gives drawing and light the same numbering of cells. The reveal makes
 * all its cells first, hidden, and then plays one step for each.
 */
#include "game/heroes/prize_board.h"

#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/config/pictures.h"
#include "game/core/flow.h"

Widget prizeCell(const Widget& ui, int cell) {
  // Cell 16 is the last "cell_", 17 is "hero_1" and 25 is "hero_9".
  return cell <= kItemPrizes ? ui[fmt::format("cell_{}", cell)] : ui[fmt::format("hero_{}", cell - kItemPrizes)];
}

void drawPrize(const Widget& cell, const Item& item, int quality) {
  constexpr int kBest = 6;
  drawItem(cell, item);
  // With a quality outside 1 to 6 the frame stays as the layout and drawItem() left it.
  if (quality < 1 || quality > kBest) return;
  cell["ground"].picture(fmt::format("look/item-{}.png", quality));
  cell["qua"].picture(getItemBgByQua(quality));
}

std::vector<LightStep> lightPlan(int cell) {
  constexpr int kRounds = 2;
  // The steps count from the first cell, hence the minus 1: cell 4 takes 2 * 25 + 3 = 53 steps.
  return lightAround(kPrizes, kRounds * kPrizes + cell - 1, {{41, 2}, {46, 3}});
}

void lightPrize(Scope& scope, const Widget& ui, int cell, Fn arrived) {
  if (cell < 1 || cell > kPrizes) return arrived();
  runLight(scope, ui["light"], [ui](int each) { return prizeCell(ui, each); }, lightPlan(cell), std::move(arrived));
}

void revealPrizes(Scope& shown, const Widget& panel, const std::vector<Prize>& prizes) {
  constexpr int kColumns = 4;
  constexpr double kFlight = 0.3;
  constexpr Size kPlace{176, 213};
  const Size room = panel.size();
  panel.clear();
  std::vector<Step> steps;
  for (size_t i = 0; i < prizes.size(); ++i) {
    const NodePtr node = layouts::make("HeroVisit_multi_prize");
    const Widget cell(node);
    // Four columns lie around the middle, at -1.5 to 1.5 widths. The first prize thus lands 264
    // left of it and 106.5 below the top; the fifth starts the second line.
    const float column = static_cast<float>(i % kColumns) - (kColumns - 1) / 2.f, line = static_cast<float>(i / kColumns) + 0.5f;
    const Point home{room.width / 2 + column * kPlace.width, room.height - line * kPlace.height};
    node->setAnchor({0.5f, 0.5f});
    panel.add(node);
    prizes[i].draw(cell);
    cell.hide();
    steps.push_back([&shown, cell, home, room, meet = prizes[i].meet](const Fn& done) {
      cell.show().place({room.width / 2, room.height / 2});
      cell["name"].show(static_cast<bool>(meet));
      cell.node()->setRotation(180);
      cell.node()->run(together(moveTo(kFlight, home), rotateTo(kFlight, 0)));
      // A prize with a window hands its "done" over, so the next one flies only when that window
      // calls it. The others go on after the flight.
      if (meet) return meet(done);
      shown.after(kFlight, [cell, done] {
        cell["name"].show();
        done();
      });
    });
  }
  play(shown, std::move(steps));
}
