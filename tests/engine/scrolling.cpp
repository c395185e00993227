/*
 * Plays fingers, the wheel and program calls into scroll lists run by a real Director, then checks
 * where the content stands and which events were told. The fixture puts one list into a running
 * scene and notes its events in a string, which told() empties, so that a check sees what came
 * since the last one. Glides, springs back and timed scrolls need updates, so the tests count
 * these with pass(). Heights grow upwards: the content lies at y 0 when its end is in view and
 * goes negative towards the top, while percent() runs from 0 at the top to 100 at the end.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/ui/list_view.h"

namespace {

struct Row : Control {
  // Touchable, so that a finger lands on a row first and the list has to take it over.
  explicit Row(Size size) { setSize(size), setTouchable(true); }
  void draw(Canvas& canvas) override { canvas.rectangle({0, 0, size().width, size().height}, kWhite); }
};

// A list of 400 points with rows of 100, and what it tells.
struct Scrolling : testing::Test {
  Scrolling() {
    scene->add(list);
    list->setSize({300, 400});
    director.run(scene);
    list->onScroll([this](ScrollEvent event) {
      // Indexed by the event's number, so the names must follow the order of ScrollEvent and cover
      // each of its values. Events from BounceTop on add the distance pulled, even where the name
      // is empty.
      static constexpr const char* kNames[] = {"~", "top ", "bottom ", "", "", "bounce-top ", "bounce-bottom ", "", ""};
      notes += kNames[static_cast<int>(event)];
      if (event >= ScrollEvent::BounceTop) notes += fmt::format("{} ", list->pulledOut().y);
    });
  }
  void fill(int rows) {
    for (int i = 0; i < rows; ++i) list->add(make<Row>(Size{300, 100}));
  }
  void drag(Point from, Point by, int steps = 5, bool lift = true) {
    director.touches.press(1, from);
    // One update for each equal step: 250 points in five steps move the finger by 50 each time.
    for (int i = 1; i <= steps; ++i) director.touches.move(1, from + by * (static_cast<float>(i) / static_cast<float>(steps))), director.update();
    for (int i = 0; i < 4; ++i) director.update();         // rests, so that it doesn't glide
    if (lift) director.touches.lift(1), director.update();
  }
  void pass(int updates) {
    while (updates-- > 0) director.update();
  }
  std::string told() { return std::exchange(notes, {}); }

  Director director;
  NodePtr scene = make();
  std::shared_ptr<ListView> list = make<ListView>();
  std::string notes;
};

TEST_F(Scrolling, PercentAndJumpsAreRightAtOnce) {
  // Content that doesn't fill the list counts as being at its end, so an empty list says 100 and
  // not 0.
  EXPECT_EQ(list->percent(), (Point{0, 100}));
  fill(3);
  EXPECT_EQ(list->percent(), (Point{0, 100}));
  EXPECT_EQ(list->contentSize(), (Size{300, 400}));
  // Three rows need 300 of 400 points; the content is held at the list's own height and the first
  // row lies at 400 - 100.
  EXPECT_EQ(list->item(0)->position().y, 300);             // filled from the top
  fill(5);
  EXPECT_EQ(list->percent(), (Point{0, 0}));
  list->jumpTo({0, 50});
  // Eight rows are 800 high, so 400 can scroll, and half of that is left below.
  EXPECT_EQ(list->inside().position().y, -200);
  EXPECT_EQ(list->percent(), (Point{0, 50}));
  list->jumpTo({0, 120});
  EXPECT_EQ(list->percent().y, 100);

  fill(1);                                                 // at the bottom: the place stays, and nobody is told
  // Nine rows leave 500 to scroll. The new one goes below, so the content sinks by 100 to keep the
  // same rows in view: 400 of 500 is 80 percent.
  EXPECT_EQ(list->inside().position().y, -100);
  EXPECT_EQ(list->percent().y, 80);
  list->scrollTo({0, 100}, 0.5);
  pass(8);
  EXPECT_GT(list->percent().y, 90);
  // The end moves while the scroll is on its way, and it must still arrive at the new one.
  fill(1);
  pass(7);
  EXPECT_EQ(list->percent().y, 100);

  Arrangement apart = list->inside().arrangement();
  apart.gap = 10;
  list->setArrangement(apart);
  list->setArrangement(list->arrangement());
  list->item(0)->setVisible(false);
  // A hidden row takes neither height nor gap: nine of the ten rows count, with eight gaps.
  EXPECT_EQ(list->contentSize().height, 9 * 100 + 8 * 10);
  // The first call takes the hidden row away; the second names a place that doesn't exist and must
  // change nothing.
  list->removeItem(0), list->removeItem(100);
  list->insert(1, make<Row>(Size{300, 20}));
  EXPECT_EQ(list->contentSize().height, 9 * 100 + 20 + 9 * 10);
  EXPECT_EQ(list->item(1)->size().height, 20);
  list->removeChildren();
  EXPECT_EQ(list->percent(), (Point{0, 100}));

  list->setArrangement({.flow = Flow::Grid, .lineGap = 10, .columns = 2, .hugHeight = true});
  for (const int cells : {3, 9}) {
    while (list->items().size() < static_cast<size_t>(cells)) list->add(make<Row>(Size{100, 100}));
    // Three cells make two lines, 210 high and so held at 400. Nine make five: 500 and four gaps
    // of 10.
    EXPECT_EQ(list->contentSize().height, cells == 3 ? 400 : 540);
    EXPECT_EQ(list->item(0)->position().y, cells == 3 ? 300 : 440);
  }
  // Jumps, timed scrolls and changed rows come from the program, and none of them is told.
  EXPECT_EQ(told(), "");
}

TEST_F(Scrolling, PulledPastBothEnds) {
  fill(2);                                                 // a short last page is left this way too
  drag({150, 50}, {0, 250});
  // The finger goes up, so the content leaves its lower end, point for point. Each of the five
  // moves is told, then the lift tells how far it was pulled; springing back tells nothing.
  EXPECT_EQ(told(), "~~~~~bounce-bottom 250 ");
  pass(30);
  EXPECT_EQ(told(), "");
  EXPECT_EQ(list->pulledOut(), Point{});
  drag({150, 350}, {0, -250});
  EXPECT_EQ(told(), "~~~~~bounce-top -250 ");
  pass(30);
  list->setBounce(false);
  drag({150, 350}, {0, -250});
  EXPECT_EQ(told(), "");

  list->setBounce(true);
  drag({150, 50}, {0, 250}, 5, false);
  list->removeChildren();                                  // the next page, while the old one is still pulled
  fill(3);
  director.touches.drop();
  pass(30);
  EXPECT_EQ(list->pulledOut(), Point{});
  // The five moves were told before the rows changed. A dropped finger isn't lifted, so no bounce
  // follows.
  EXPECT_EQ(told(), "~~~~~");
}

TEST_F(Scrolling, GlidesAfterAThrowAndStopsAtATouch) {
  fill(100);
  director.touches.press(1, {150, 100});
  for (int i = 1; i < 5; ++i) director.touches.move(1, {150, 100 + static_cast<float>(i) * 50}), director.update();
  director.touches.lift(1), director.update();
  const float thrown = -list->inside().position().y;
  pass(5);
  // The throw goes towards the end, where the content's y rises to 0, so the negated value must
  // fall.
  EXPECT_LT(-list->inside().position().y, thrown - 100);
  director.touches.press(1, {150, 100}), director.update();
  const Point stopped = list->inside().position();
  pass(5);
  EXPECT_EQ(list->inside().position(), stopped);
  // Lifting a finger that has merely stopped the list must not start the glide again.
  director.touches.lift(1), pass(5);
  EXPECT_EQ(list->inside().position(), stopped);

  list->jumpTo({});
  director.touches.wheel({150, 100}, -1), director.update();
  EXPECT_GT(list->percent().y, 0);
  list->jumpTo({0, 99});
  for (int i = 0; i < 5; ++i) director.touches.press(1, {150, 10}), director.touches.move(1, {150, 200}), director.touches.lift(1), director.update();
  pass(60);                                                // thrown against the end
  EXPECT_EQ(list->percent().y, 100);
}

// Who has a finger on a row: the row until the list takes it over, or for good when the row keeps it.
TEST_F(Scrolling, TakesTheFingerFromItsRows) {
  const struct {
    const char* what;
    Point by;
    bool keeps;
    const char* row;
    // Points scrolled from the top. The move that makes the list take over counts in full, so 10
    // up gives 10.
    float at;
  } cases[] = {
      {"a tap that trembles", {3, 9}, false, "+~-", 0},
      {"up", {0, 10}, false, "+~x", 10},
      {"sideways in a column", {100, 0}, false, "+~-", 0},
      {"a row that is swiped", {100, 50}, true, "+~-", 0},
  };
  fill(10);
  std::string phases;
  static_cast<Control&>(*list->item(2)).onTouch([&](Phase phase, const Finger& finger) {
    phases += "+~-x"[static_cast<int>(phase)];
    // For {100, 50} the sideways part is larger, so the row keeps the finger and the 50 upwards
    // don't scroll.
    if (phase == Phase::Moved && std::abs(finger.step.x) > std::abs(finger.step.y)) director.touches.keep(finger.id, *list->item(2));
  });
  for (const auto& one : cases) {
    list->jumpTo({});
    phases.clear();
    // The third row covers 100 to 200 when the list is at the top, so y 110 is on it. A single
    // move lets the whole distance decide at once.
    drag({100, 110}, one.by, 1);
    EXPECT_EQ(phases, one.row) << one.what;
    // Ten rows leave 600 points to scroll, so one percent is 6.
    EXPECT_FLOAT_EQ(list->percent().y * 6, one.at) << one.what;
  }
}

TEST_F(Scrolling, NestedListsShareByDirection) {
  fill(10);
  const auto strip = make<ListView>(Scroll::Sideways);
  strip->setSize({300, 100});
  for (int i = 0; i < 10; ++i) strip->add(make<Row>(Size{100, 100}));
  list->insert(0, strip);
  // A copy must share the finger with the outer list just as the strip it was made from.
  const auto twin = std::static_pointer_cast<ListView>(strip->copy());
  list->insert(0, twin);
  for (const auto& row : {strip, twin}) {
    // Stays right for the second drag, since the first one must not move the outer list.
    const Point on = row->toWorld({150, 50});
    drag(on, {-50, 15}, 1);
    EXPECT_EQ(row->inside().position().x, -50);
    EXPECT_EQ(list->percent().y, 0);
    drag(on, {-15, 50}, 1);
    EXPECT_EQ(row->inside().position().x, -50);
    EXPECT_GT(list->percent().y, 0);
    list->jumpTo({});
  }
}

TEST_F(Scrolling, ShowsAndOffersOnlyWhatIsInView) {
  fill(10);
  list->setPosition({50, 200}), list->setScale(0.5f);
  // Scrolls by 60 of 600 points, so that rows are cut at both edges.
  list->jumpTo({0, 10});
  director.update();
  Canvas canvas;
  director.paint(canvas);
  const auto [low, high] = std::ranges::minmax(canvas.vertices(), {}, &Vertex::y);
  EXPECT_FLOAT_EQ(low.y, 200);
  EXPECT_FLOAT_EQ(high.y, 400);
  int taps = 0;
  for (const NodePtr& row : list->items()) static_cast<Control&>(*row).onTap([&] { ++taps; });
  // At half size the list covers 200 to 400 in the scene: 190 and 410 miss it, though rows reach
  // beyond its edges.
  for (const float y : {190.f, 210.f, 390.f, 410.f}) director.touches.press(1, {100, y}), director.touches.lift(1), director.update();
  EXPECT_EQ(taps, 2);
}

TEST_F(Scrolling, ReachesTheEndOfAPageThatFillsIt) {
  const auto view = make<ScrollView>(Scroll::Upright);
  view->setSize({300, 400});
  scene->add(view);
  const NodePtr page = make();
  page->setArrangement({.flow = Flow::Column});
  page->setSlot({.x = Side::Fill, .y = Side::Fill, .margin = {.top = 10}});
  view->add(page);
  for (const auto& [rows, height] : {std::pair(3, 400.f), {6, 610.f}, {7, 710.f}}) {
    while (static_cast<int>(page->children().size()) < rows) page->add(make<Row>(Size{300, 100}));
    director.update();
    // The margin of 10 counts as content: three rows need 310 and get the view's 400, six need
    // 610.
    EXPECT_EQ(view->contentSize().height, height);
  }
}

TEST_F(Scrolling, OpensAsHighAsItsRowsAndGrowsSoftlyForMore) {
  // Filled outside the scene, the list opens at its full 200. A row added while it shows makes it
  // grow over several updates.
  list->remove();
  list->setMost(400);
  fill(2);
  scene->add(list);
  pass(1);
  EXPECT_EQ(list->size().height, 200);
  fill(1);
  pass(2);
  EXPECT_GT(list->size().height, 200);
  EXPECT_LT(list->size().height, 300);
  pass(8);
  EXPECT_EQ(list->size().height, 300);
}

TEST_F(Scrolling, BearsChangesFromInside) {
  fill(10);
  // Each event throws away the rows, the touched one included, while the list is still handling
  // the finger.
  list->onScroll([&](ScrollEvent) { list->removeChildren(), fill(2); });
  drag({150, 50}, {0, 100});
  EXPECT_EQ(list->items().size(), 2);
  std::weak_ptr<Node> weak = list;
  list->onScroll([&](ScrollEvent) {
    // The member is emptied first, and the exchanged pointer keeps the list alive until remove()
    // returns. After the drag nothing else may hold it.
    if (list) std::exchange(list, nullptr)->remove();
  });
  drag({150, 50}, {0, 100});
  EXPECT_TRUE(weak.expired());
}

}  // namespace
