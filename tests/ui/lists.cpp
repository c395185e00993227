// Lists, grids and countdowns.
#include "game/ui/lists.h"

#include <numeric>

#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/list_view.h"
#include "engine/ui/loading_bar.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/ui/choice.h"
#include "game/ui/countdown.h"
#include "game/ui/pager.h"
#include "game/ui/pan.h"
#include "tests/stage.h"

namespace {

class Lists : public Stage {
 protected:
  template <class T> std::shared_ptr<T> put(std::string_view name, Size size) {
    const auto node = make<T>();
    node->setName(name);
    node->setSize(size);
    running.scene()->add(node);
    return node;
  }
  void fill(const std::vector<int>& rows, const Grid& grid) {
    fillGrid(part("scroll"), "item_cell", rows, [](const Widget& cell, int row) { cell["count"].text(std::to_string(row)); }, grid);
  }
};

TEST_F(Lists, AGridReusesItsCellsAndStaysWhereItWasScrolledTo) {
  const auto scroll = put<ScrollView>("scroll", {600, 200});
  fill({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}, {.gapX = 10, .gapY = 10});
  const auto& cells = scroll->inside().children();
  const NodePtr third = cells[2];
  EXPECT_EQ(cells.size(), 12u);
  EXPECT_EQ(cells[3]->position(), (Point{53 + 3 * 126, 252 - 0.f}));   // four columns of 116 in the middle, the first line at the top
  EXPECT_EQ(cells[4]->position(), (Point{53, 126}));
  scrollTo(part("scroll"), 12, 12);
  fill({1, 2, 30, 4, 5, 6, 7, 8, 9, 10, 11}, {});
  EXPECT_EQ(scroll->percent().y, 100);
  EXPECT_EQ(cells.size(), 11u);
  EXPECT_EQ(cells[2], third);
  EXPECT_EQ(Widget(third)["count"].text(), "30");

  fill({1}, {.atLeast = 3});                               // the second cell showed a row before
  EXPECT_EQ(cells.size(), 3u);
  EXPECT_EQ(Widget(cells[1])["count"].text(), "");
  EXPECT_EQ(cells[0]->position().x, 53);                   // few cells stand where many would
  fillList(part("nowhere"), "item_cell", std::vector{1}, [](const Widget&, int) {});
}

// A list of 2000 rows, of which a few have been seen.
TEST_F(Lists, RowsAreMadeWhenTheyComeIntoSight) {
  const auto view = put<ListView>("list", {600, 400});
  int drawn = 0;
  const auto show = [&](size_t count, int tall = 0) {
    std::vector<int> rows(count);
    std::iota(rows.begin(), rows.end(), 1);
    drawn = 0;
    fillList(
        part("list"), [](int row) { return row % 2 ? "item_cell" : "item_props"; }, rows,
        [&, tall](const Widget& cell, int row, int place) {
          ++drawn;
          EXPECT_EQ(row, place);
          cell["count"].text(std::to_string(row));
          if (row == tall) cell.size({116, 500});
        });
  };
  const auto seen = [&] {                                  // the first row in sight, and how many there are
    std::string first;
    int count = 0;
    for (const NodePtr& cell : view->items())
      if (view->shows(*cell) && count++ == 0) first = Widget(cell)["count"].text();
    return std::pair(first, count);
  };
  show(2000);
  EXPECT_EQ(drawn, 30);
  EXPECT_EQ(view->items().size(), 2000u);
  const float height = view->contentSize().height;

  scrollTo(part("list"), 1001, 2001);
  pass(kUpdate);
  EXPECT_LT(drawn, 40);
  const auto [middle, count] = seen();
  EXPECT_NEAR(std::stoi(middle), 1000, 3);
  EXPECT_GE(count, 3);
  EXPECT_EQ(view->contentSize().height, height);
  EXPECT_EQ(cellAt(part("list"), 1500)["count"].text(), "1500");   // that nobody has seen
  EXPECT_FALSE(cellAt(part("list"), 2001));

  const NodePtr held = view->items()[static_cast<size_t>(std::stoi(middle)) - 1];
  show(2100);                                              // more rows have come: what he looks at stays the same
  EXPECT_EQ(seen().first, middle);
  EXPECT_EQ(view->items()[static_cast<size_t>(std::stoi(middle)) - 1], held);
  view->scrollTo({0, 100}, 0.2);
  pass(0.3);
  EXPECT_EQ(cellAt(part("list"), 2100)["count"].text(), "2100");
  EXPECT_LT(drawn, 100);

  show(100, 20);                                           // a row that is higher than others of its kind: then all are made
  EXPECT_EQ(drawn, 100);
  show(5000, 20);                                          // but not thousands at once
  EXPECT_LT(drawn, 100);
  show(3);
  EXPECT_EQ(view->items().size(), 3u);
}

TEST_F(Lists, AreAsHighAsTheirRowsAndSayWhenThereAreNone) {
  constexpr float kMost = 500;
  const auto view = put<ListView>("list", {400, 0});
  view->setMost(kMost);
  view->add(layouts::make("empty"));
  const auto heightOf = [&](size_t rows) {
    fillList(part("list"), "item_cell", std::vector<int>(rows), [](const Widget&, int) {});
    pass(0.6);
    return view->size().height;
  };
  const float one = heightOf(1);
  EXPECT_EQ(heightOf(3), 3 * one);
  fillList(part("list"), "item_cell", std::vector<int>(50), [](const Widget&, int) {});
  pass(0.1);                                               // what comes while it shows lets it grow softly
  EXPECT_GT(view->size().height, 3 * one);
  EXPECT_LT(view->size().height, kMost);
  EXPECT_EQ(heightOf(50), kMost);
  EXPECT_FALSE(part("none"));
  EXPECT_GT(heightOf(0), 100);
  EXPECT_TRUE(part("none") && !cellAt(part("list"), 1));
  EXPECT_EQ(heightOf(1), one);
  EXPECT_FALSE(part("none"));
}

TEST_F(Lists, SayNothingOfWhatNobodyHasTold) {
  enterCity();
  for (const auto& [dialog, question] : {std::pair{"setCitySkin", "getAllSkin"},
                                         {"ModTech", "getTechInfo"},
                                         {"FemaleShop", "getFemaleShopInfo"},
                                         {"ModFriend", "getFriendInfoByPage"}}) {
    answer(question, refuse("忙"));
    showDialog(dialog);
    pass(1);
    EXPECT_FALSE(part("none")) << dialog << text("none_text");
    DialogManager.closeAllDialog();
    hostOf(Host::Info).closeAllDialog();
  }
}

TEST_F(Lists, ACountdownFollowsTheServerAndEndsOnce) {
  setServerTimeOffset(100);
  put<Label>("label", {200, 30});
  put<LoadingBar>("bar", {200, 30});
  int ends = 0;
  Scope scope;
  const int64_t now = getSvcTime();
  const auto start = [&](int64_t seconds) {
    countdown(scope, part("label"), {.end = now + seconds, .pattern = runs("还剩{1}"), .bar = part("bar"), .total = 100}, [&] { ++ends; });
  };
  start(80);
  EXPECT_EQ(text("label"), "还剩00:01:20");
  pass(2.3);
  EXPECT_EQ(text("label"), "还剩00:01:18");
  start(20);                                               // a speed-up: it runs down
  pass(0.3);
  EXPECT_GT(text("label"), "还剩00:00:18");
  pass(0.9);
  EXPECT_EQ(text("label"), "还剩00:00:17");
  EXPECT_EQ(part("bar").as<LoadingBar>()->percent(), 83);
  pass(20);
  EXPECT_EQ(ends, 1);
  start(0);                                                // long over: told once more, but not from inside
  EXPECT_EQ(ends, 1);
  pass(1.3);
  EXPECT_EQ(ends, 2);

  start(10);
  part("label").text("完成");                                // a cell that shows another row now
  pass(12);
  EXPECT_EQ(text("label"), "完成");
  start(10);
  scope.end();
  pass(12);
  EXPECT_EQ(ends, 2);
  setServerTimeOffset(0);
}

TEST_F(Lists, ADeadlineThatHasPassedIsAskedForLessAndLess) {
  Scope scope;
  std::string when;
  const int64_t start = getSvcTime();
  Deadline* self = nullptr;
  Deadline deadline(scope, [&] {
    when += fmt::format("{} ", getSvcTime() - start);
    self->due(start + 3);                                  // the server has nothing newer
  });
  self = &deadline;
  deadline.due(start + 3);
  deadline.due(start + 3);
  pass(25);
  EXPECT_EQ(when, "3 4 6 11 21 ");
}

TEST_F(Lists, APageTurnsWhenItsRowsHaveCome) {
  std::string asked;
  Pager pager([&](int page) { asked += fmt::format("{} ", page); });
  pager.next();                                            // nothing has come yet
  pager.first();
  EXPECT_TRUE(pager.arrived(1, 10, 25));
  pager.previous();
  pager.next();
  EXPECT_EQ(pager.page(), 1);
  pager.arrived(2, 10, 25);
  pager.arrived(3, 5, 25);
  pager.next();
  pager.previous();
  EXPECT_EQ(asked, "1 2 2 ");
  EXPECT_TRUE(pager.arrived(1, 10));                       // of an unknown number: it asks until nothing comes
  pager.next();
  EXPECT_FALSE(pager.arrived(2, 0));
  pager.next();
  EXPECT_EQ(asked, "1 2 2 2 ");
  EXPECT_EQ(pager.page(), 1);
}

TEST_F(Lists, AChoiceMarksTheNewAndUnmarksTheOld) {
  std::string notes;
  Choice choice([&](int key, bool chosen) { notes += fmt::format("{}{} ", chosen ? '+' : '-', key); },
                [&](int key) { notes += fmt::format("={} ", key); }, true);
  choice.start(1), choice.choose(2), choice.choose(2), choice.choose(3), choice.start(3);
  EXPECT_EQ(notes, "+1 =1 -1 +2 =2 -2 =-1 +3 =3 -3 +3 =3 ");
}

TEST_F(Lists, AFingerMovesAMapOrTapsIt) {
  put<Node>("map", {700, 700});
  std::string notes;
  onPan(part("map"),
        {.limit = 20, .moved = [&](Point by) { notes += fmt::format("{},{} ", by.x, by.y); }, .tapped = [&](Point) { notes += "tap "; }});
  tap("map");
  drag("map", {16, 0});
  drag("map", {0, 24});
  EXPECT_EQ(notes, "tap 2,0 2,0 2,0 2,0 2,0 2,0 2,0 2,0 tap 0,3 0,3 0,3 0,3 0,3 0,3 0,3 0,3 ");
}

}  // namespace
