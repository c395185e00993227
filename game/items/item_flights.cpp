/*
 * Sends icons of items across the screen and reports gains in toasts. Every flight goes through
 * fly, which hangs the icon on the scene itself, not on a dialog, and removes it when its course
 * has run. A Course gives the timing and sizes, while homeOf serves the single flights and slotOf
 * the row of Ani_GetItem as target. Flights in turn are spaced by session timers in
 * showItemMoveBulk, but in showItemClaimOneByOne each one starts the next through its callback.
 */
#include "game/items/item_flights.h"

#include "engine/action.h"
#include "engine/director.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"
#include "game/ui/screen_fit.h"

namespace {

// Pops up, waits, and goes.
struct Course {
  // The fade runs beside pop and wait, so it must not outlast them, or it would overlap the fading
  // out: kStand is seen fully after 0.6 s and begins to leave after 0.24 + 0.6 = 0.84 s.
  double pop, fade, wait, leave;                           // fade: until it can be seen; 0 from the start
  float large, small;
};
constexpr Size kIcon{84, 64};
constexpr Course kRise{0.4, 0, 0, 0.5, 1.1f, 0.33f}, kRow{0.24, 0.24, 0.2, 0.6, 1.2f, 0}, kStand{0.24, 0.6, 0.6, 0.3, 1.2f, 1.2f};

void fly(const NodePtr& icon, Point from, Point over, Point to, const Course& course, const Fn& then = {}) {
  icon->setAnchor({0.5f, 0.5f});
  icon->setPosition(from);
  // The opacity passes down to the parts of a cell, so that frame and picture fade together.
  icon->setCascade(true, false);
  icon->setOrder(GetTopZOrder() + 1);
  float large = course.large, small = course.small;
  if (course.fade > 0) {
    // Brings cells of another width to that of a plain icon: one 168 wide gets 84 / 168 = 0.5, so
    // a large of 1.2 becomes 0.6. Courses without a fade keep their scales as they are.
    const float as = kIcon.width / icon->size().width;     // all in a row are of one width
    large *= as;
    small *= as;
    icon->setOpacity(0);
    icon->setScale(0);
    icon->run(fadeIn(course.fade));
  }
  const auto arrived = [then] {
    if (then) then();
  };
  // The callback comes before removeSelf, as the last thing while the icon still hangs in the
  // scene.
  icon->run(sequence(together(scaleTo(course.pop, {large, large}), moveTo(course.pop, over)), wait(course.wait),
                     together(scaleTo(course.leave, {small, small}), fadeOut(course.leave), moveTo(course.leave, to)), call(arrived), removeSelf()));
  director().scene()->add(icon);
}

// The first test takes all ids up to IRON, so the later ones see only what lies above. What has no
// place of its own ends at the bottom, right of the middle.
Point homeOf(int item) {
  const auto [width, height] = WIN_SIZE();
  if (item <= IRON || item == LORD_EXP) return {40, height - 50};
  if (item == GOLD) return {width - 40, height - 50};
  if (item == HERO_EXP) return {width / 2 - 40, 50};
  const bool piece = ItemKind::of(item).isLadyToken();
  return {width / 2 + (piece ? 300.f : 40.f), 50};
}

// Where the bars at the top show it: resources in two lines of two.
Point slotOf(int item) {
  const auto [width, height] = WIN_SIZE();
  if (item <= IRON) return {item == SILVER || item == FOOD ? 358.f : 564.f, height - (item <= WOOD ? 26.f : 66.f)};
  if (item == GOLD) return {width - 20, height - 20};
  if (item == LORD_EXP) return {20, height - 20};
  return {width / 2, 0};
}

NodePtr cellOf(const Item& item) {
  const NodePtr cell = layouts::make("item_cell");
  drawItem(Widget(cell), item, {.count = false, .tip = false});
  return cell;
}

NodePtr iconOf(const Item& item) {
  const std::string picture = getFlyingIcon(item.id);
  if (picture.empty()) return cellOf(item);
  const auto icon = make<Image>(picture);
  icon->setKeepsSize(true);
  icon->setSize(kIcon);
  return icon;
}

// From below the middle of the screen into a row above it, and above the short messages there that tell of the same.
template <class Make, class Home> void flyRow(const Items& items, float gap, const Course& course, Make make, Home home) {
  constexpr float kAbove = 135;
  const auto [width, height] = WIN_SIZE();
  // Centres the row on the screen: three items give 2, so with a gap of 150 they stand at -150, 0
  // and 150; two give 1.5 and stand at -75 and 75.
  const float middle = static_cast<float>(items.size() + 1) / 2;
  for (float number = 1; const Item& item : items) {
    const Point over{width / 2 + gap * (number++ - middle), height / 2 + kAbove};
    fly(make(item), {width / 2, height / 2 - 100}, over, home(item, over), course);
  }
}

}  // namespace

void MessageManager::showItemMoveOne(const Item& item, const ItemFlight& flight) {
  const NodePtr cell = layouts::make("item_props");
  drawItem(Widget(cell), item, {.count = flight.count, .name = flight.name, .bright = true, .tip = false});
  const auto [width, height] = WIN_SIZE();
  const Point from = flight.from.value_or(Point{width / 2, height / 2}) + Point{0, windowDrop()};
  fly(cell, from, from + Point{0, 20}, homeOf(item.id), kRise, flight.then);
}

void MessageManager::showItemMoveBulk(const Items& items, const ItemFlight& flight, double interval) {
  for (double start = 0; const Item& item : items) {
    // The first flies at once, the others at 0.4, 0.8 and so on by default. The delayed calls hold
    // copies, as the caller's list may be gone by then; an interval of 0 starts all together.
    if (start == 0)
      showItemMoveOne(item, flight);
    else
      session().after(start, [item, flight] { showItemMoveOne(item, flight); });
    start += interval;
  }
}

void MessageManager::showItemsGet(const Items& items, int direction) {
  const char* const text = direction == 1 ? "获得了{1}x{2}" : direction == -1 ? "消耗了{1}x{2}" : "{1}x{2}";
  for (const Item& item : items) {
    const Json row = ConfigData::find("item", item.id);
    if (row) show(tr(text, {row["name"], item.isRow() ? 1 : item.count}));
  }
}

void UICommon::Ani_GetItem(const Items& items) {
  flyRow(items, 150, kRow, iconOf, [](const Item& item, Point) { return slotOf(item.id); });
}

// The target is the place in the row itself and kStand has equal scales, so leaving is a mere
// fade.
void UICommon::AniGetItemNationWar(const Items& items) {
  flyRow(items, 110, kStand, cellOf, [](const Item&, Point over) { return over; });
}

void UICommon::showItemClaimOneByOne(const Items& items, Point offset) {
  if (items.empty()) return;
  // Holds the rest by value, since it runs after this call has returned. Each round is one item
  // shorter, and the empty list ends the chain.
  const auto next = [item = items.front(), rest = Items(items.begin() + 1, items.end()), offset] {
    const auto [width, height] = WIN_SIZE();
    const Point from = Point{width / 2, height / 2} + offset;
    MessageManager::showItemMoveOne(item, {.from = from, .count = true, .then = [rest, offset] { showItemClaimOneByOne(rest, offset); }});
  };
  DialogManager.showDialog("when_getNewToys", rewardList({items.front()}), next);
}
