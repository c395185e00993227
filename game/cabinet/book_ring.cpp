#include "game/cabinet/book_ring.h"

#include <cmath>
#include <numbers>

#include "engine/action.h"
#include "game/config/pictures.h"
#include "game/ui/colors.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces = 9;
constexpr Point kMiddle{350, 300};

Point placeOf(int place, int count) {
  constexpr float kRadius = 230;
  const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(place - 1) / static_cast<float>(count);
  return {kMiddle.x + kRadius * std::sin(angle), kMiddle.y + kRadius * std::cos(angle)};
}

void drawLesson(const Widget& cell, const Lesson& lesson, bool isLit) {
  constexpr Color kDim{150, 150, 150};
  cell["img_pic"].picture(lesson.picture());
  cell["img_qua"].picture(getItemBgByQua(lesson.quality));
  cell["img_cover"].show(!isLit);
  cell["lbl_name"].text(lesson.name()).color(isLit ? DarkWindowTxtColorByQua[lesson.quality] : kDim);
}

}  // namespace

Widget ringPlace(const Widget& ring, int place) { return ring[fmt::format("img_property{}", place)]; }

void fanOut(Scope& scope, const Widget& ring) {
  constexpr double kFlight = 0.1, kApart = 0.05;
  double start = 0;
  for (int place = 1; place <= kPlaces; ++place) {
    const Widget cell = ringPlace(ring, place);
    if (!cell.shown()) continue;
    const Point home = cell.place();
    cell.place(kMiddle).node()->run(sequence(wait(start), moveTo(kFlight, home)));
    start += kApart;
  }
  scope.after(start + kFlight, [hold = holdTouches()] {});
}

void drawRing(const Widget& ring, const Book& book, bool isForSale) {
  drawBook(ring["book"], book);
  ring["aura"].color(DarkWindowTxtColorByQua[book.quality()]);
  const std::vector<Lesson> lore = loreOf(book.make()), taught = lessonsOf(book);
  const int count = static_cast<int>(lore.size());
  for (int place = 1; place <= kPlaces; ++place) {
    const Widget cell = ringPlace(ring, place).show(place <= count);
    if (place > count) continue;
    const auto known = std::ranges::find(taught, lore[static_cast<size_t>(place - 1)].id, &Lesson::id);
    const bool isTaught = known != taught.end();
    const Lesson lesson = isTaught ? *known : lore[static_cast<size_t>(place - 1)];
    drawLesson(cell, lesson, isTaught || isForSale);
    cell.place(placeOf(place, count)).onTap([cell, lesson, isTaught, hero = book.hero()] {
      openDialog("PropertyTip", cell, lesson.id, lesson.quality, hero, isTaught);
    });
  }
}
