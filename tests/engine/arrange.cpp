#include <gtest/gtest.h>

#include "engine/fit.h"
#include "engine/node.h"

namespace {

NodePtr box(Size size, const Slot& slot = {}) {
  auto node = make();
  node->setSize(size);
  node->setSlot(slot);
  return node;
}

struct Case {
  const char* what;
  Size size;                                               // of the parent
  Arrangement how;
  std::vector<std::pair<Size, Slot>> children;
  std::vector<Rect> places;
  Size becomes{};                                          // of the parent, where it hugs
};

TEST(Arrange, PlacesChildren) {
  constexpr Side F = Side::Free, L = Side::Left, M = Side::Middle, R = Side::Right, Fill = Side::Fill;
  const Case cases[] = {
      {"sides and corners",
       {200, 100},
       {},
       {{{20, 10}, {L, Side::Top, {5, 6, 7, 8}}},
        {{20, 10}, {R, Side::Bottom, {5, 6, 7, 8}}},
        {{20, 10}, {M, M, {4, 0, 0, 3}}},
        {{20, 10}, {Fill, F, {5, 0, 7, 0}}}},
       {{5, 84, 20, 10}, {173, 8, 20, 10}, {94, 48, 20, 10}, {5, -10, 188, 10}}},
      {"row",
       {200, 50},
       {.flow = Flow::Row, .gap = 10, .padding = {5, 0, 5, 0}},
       {{{20, 10}, {}}, {{30, 20}, {F, Side::Top}}, {{10, 30}, {F, Fill}}},
       {{5, 20, 20, 10}, {35, 30, 30, 20}, {75, 0, 10, 50}}},
      {"row that spreads",
       {100, 10},
       {.flow = Flow::Row, .spread = Spread::Between},
       {{{10, 10}, {}}, {{20, 10}, {}}, {{10, 10}, {}}},
       {{0, 0, 10, 10}, {40, 0, 20, 10}, {90, 0, 10, 10}}},
      {"column with growing parts",
       {50, 300},
       {.flow = Flow::Column, .across = Fill, .gap = 10, .padding = {0, 20, 0, 10}},
       {{{10, 40}, {}}, {{10, 999}, {.grow = 1}}, {{10, 5}, {.grow = 3}}, {{10, 10}, {.margin = {0, 5, 0, 5}}}},
       {{0, 240, 50, 40}, {0, 185, 50, 45}, {0, 40, 50, 135}, {0, 15, 50, 10}}},
      {"too little room",
       {50, 30},
       {.flow = Flow::Row},
       {{{40, 10}, {}}, {{10, 10}, {.grow = 1}}, {{40, 10}, {}}},
       {{0, 10, 40, 10}, {40, 10, 0, 10}, {40, 10, 40, 10}}},
      {"hugging row, one apart",
       {0, 0},
       {.flow = Flow::Row, .gap = 5, .hugWidth = true, .hugHeight = true, .padding = {1, 2, 3, 4}},
       {{{20, 10}, {}}, {{8, 8}, {.x = R, .y = Side::Top, .apart = true}}, {{30, 40}, {}}},
       {{1, 19, 20, 10}, {48, 36, 8, 8}, {26, 4, 30, 40}},
       {59, 46}},
      {"grid of given columns",
       {100, 0},
       {.flow = Flow::Grid, .spread = Spread::Middle, .gap = 10, .lineGap = 4, .columns = 2, .hugHeight = true},
       {{{20, 20}, {}}, {{20, 10}, {}}, {{20, 20}, {}}},
       {{25, 24, 20, 20}, {55, 29, 20, 10}, {25, 0, 20, 20}},
       {100, 44}},
      {"hugging grid with few cells",
       {0, 0},
       {.flow = Flow::Grid, .gap = 10, .columns = 3, .hugWidth = true, .hugHeight = true},
       {{{20, 20}, {}}, {{20, 20}, {}}},
       {{0, 0, 20, 20}, {30, 0, 20, 20}},
       {50, 20}},
      {"grid of as many as fit",
       {70, 50},
       {.flow = Flow::Grid, .gap = 5},
       {{{20, 20}, {}}, {{20, 20}, {}}, {{20, 20}, {}}, {{20, 20}, {}}},
       {{0, 30, 20, 20}, {25, 30, 20, 20}, {50, 30, 20, 20}, {0, 10, 20, 20}}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    const NodePtr parent = box(each.size);
    parent->setArrangement(each.how);
    for (const auto& [size, slot] : each.children) {
      parent->add(box(size, slot));
      parent->children().back()->setAnchor({0.5f, 1});     // which changes no place
    }
    EXPECT_EQ(parent->size(), each.becomes == Size{} ? each.size : each.becomes);
    for (size_t i = 0; i < each.places.size(); ++i) {
      const Rect place = parent->children()[i]->box(), &right = each.places[i];
      EXPECT_TRUE(place == right) << fmt::format("child {}: {} {} {} {}", i + 1, place.x, place.y, place.width, place.height);
    }
  }
}

TEST(Arrange, FollowsChangesAtOnce) {
  const NodePtr page = box({100, 200}), column = box({}, {Side::Fill, Side::Fill}), row = box({}, {.x = Side::Fill});
  const NodePtr list = box({10, 0}, {.grow = 1}), icon = box({20, 30});
  column->setArrangement({.flow = Flow::Column, .across = Side::Fill});
  row->setArrangement({.flow = Flow::Row, .hugHeight = true});
  page->add(column);
  column->add(row);
  column->add(list);
  row->add(icon);
  EXPECT_EQ(list->size(), (Size{100, 170}));               // asked of the deepest, decided at the top

  icon->setSize({20, 50});
  EXPECT_EQ(list->size(), (Size{100, 150}));
  page->setSize({100, 300});
  EXPECT_EQ(list->size(), (Size{100, 250}));
  row->setVisible(false);
  EXPECT_EQ(list->size(), (Size{100, 300}));

  const NodePtr late = box({10, 40}, {.y = Side::Fill, .margin = {0, 5, 0, 5}});   // with margins above and below
  late->setVisible(false);
  column->add(late);
  EXPECT_EQ(late->size(), (Size{100, 40}));
  late->setVisible(true);
  EXPECT_EQ(late->size(), (Size{100, 40}));
  EXPECT_EQ(list->size(), (Size{100, 250}));
}

TEST(Arrange, LeavesAloneWhatCodeHasMoved) {
  const NodePtr row = box({100, 10}), first = box({10, 10}), second = box({10, 10});
  row->setArrangement({.flow = Flow::Row});
  row->add(first);
  row->add(second);
  row->layOut();
  second->setPosition({50, 3});
  const NodePtr twin = row->copy();                        // as a cell that a layout made
  for (const NodePtr& each : {row, twin}) {
    each->add(box({5, 5}));
    each->layOut();
    EXPECT_EQ(each->children()[1]->position(), (Point{50, 3}));
    each->children()[0]->setVisible(false);
    each->layOut();
    EXPECT_EQ(each->children()[1]->position(), (Point{0, 3}));   // its place has changed, its height has not
  }
}

TEST(Fit, ShowsTheWholeSceneInEveryFrame) {
  constexpr struct {
    const char* what;
    Size frame, scene;                                     // without a scene: that of the frame itself
    float height, scale;
    Rect filled;
  } kFrames[] = {
      {"the canvas", {750, 1334}, {}, 1334, 1, {0, 0, 750, 1334}},
      {"wide", {1000, 667}, {}, 1334, 0.5, {0, 0, 2000, 1334}},
      {"tall", {1125, 2100}, {}, 1400, 1.5, {0, 0, 750, 1400}},
      {"very tall", {750, 1700}, {}, 1502, 1, {0, 0, 750, 1700}},
      {"made narrower since", {600, 1400}, {750, 1334}, 1334, 0.8f, {0, 208, 750, 1334}},
      {"tall, made wider since", {1502, 1502}, {750, 1502}, 1502, 1, {376, 0, 750, 1502}},
  };
  for (const auto& [what, frame, scene, height, scale, filled] : kFrames) {
    const ScreenFit fit = scene.width > 0 ? fitScreen(frame, scene) : fitScreen(frame);
    EXPECT_FLOAT_EQ(fit.scene.height, height) << what;
    EXPECT_FLOAT_EQ(fit.scale, scale) << what;
    EXPECT_NEAR(fit.filled.x + fit.filled.y, filled.x + filled.y, 0.5) << what;
    EXPECT_NEAR(fit.filled.width, filled.width, 0.5) << what;
    EXPECT_NEAR(fit.filled.height, filled.height, 0.5) << what;
  }
}

TEST(Fit, AWindowStartsWithTheUsualSceneOnEveryDesktop) {
  constexpr Size kCanvas{750, 1334};
  for (const Size room : {Size{640, 902}, {1366, 722}, {1920, 1015}, {2560, 1353}, {500, 2000}}) {
    const Size window = startSize(kCanvas, room);
    EXPECT_TRUE(window.width <= room.width && window.height <= room.height) << room.width;
    EXPECT_EQ(fitScreen(window).scene, kCanvas) << room.width;
  }
}

}  // namespace
