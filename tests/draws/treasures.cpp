// Ancient treasures: celebrations, the ranking and its rewards, and the badges on the map.
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/draws/lights.h"
#include "game/items/items.h"
#include "game/player/lord.h"
#include "game/player/ranking.h"
#include "game/shell/game_ui.h"
#include "game/world/overlays.h"
#include "tests/stage.h"

namespace {

// Tests a hunt for treasures that leads to celebrations, a ranking with rewards and badges on the
// map. Two plain functions come first, the plan of the light and the merging of his own row into a
// ranking. On page 170 an entry view leads to the celebration or to the ranking, and find() opens
// it with a chosen number of treasures and place. The last test leaves the page for the map and
// reads the badge on his own castle.
TEST(LightOverFrames, GoesOnFromWhereItStood) {
  std::vector<int> waits;
  const std::vector<LightStep> plan = lightOverFrames(5, 9);
  for (const LightStep& step : plan) waits.push_back(step.updates);
  // A full round has sixteen steps, and from 5 to 9 there are four more, twenty in all. The waits
  // grow from 1 to 8, so the light slows down towards its end.
  EXPECT_EQ(waits, (std::vector{1, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 4, 4, 4, 4, 8, 8, 8}));
  EXPECT_EQ(plan.back().cell, 9);
  // Starting on the target itself still gives a whole round.
  EXPECT_EQ(lightOverFrames(7, 7).size(), 16);
  // From 16 the light has to go on at the beginning to reach 3.
  EXPECT_EQ(lightOverFrames(16, 3).back().cell, 3);
}

TEST(Ranking, HoldsHisOwnRowAtItsPlace) {
  // One row has no rank, and it must come last instead of counting as a low number. His own, at 7,
  // goes between 1 and 9, which gives 3, 4, 1, 2.
  const std::vector<RankRow> rows = mergeOwn({{.rank = 9, .uid = 1}, {.uid = 2}, {.rank = 1, .uid = 3}}, {.rank = 7, .uid = 4});
  std::string order;
  for (const RankRow& row : rows) order += std::to_string(row.uid);
  EXPECT_EQ(order, "3412");
  // He is already in these rows, so merging him again must not add a second one.
  EXPECT_EQ(mergeOwn(rows, {.rank = 7, .uid = 4}).size(), 4);
}

class Treasures : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void enter() {
    showDialog("ActivityList", 170);
    pass(0.3);
  }
  // He has found so many, stands at that place, and the third step is the first that is still open.
  void find(int treasures, int rank) {
    Json steps = Json::array();
    for (const auto& [first, last] : {std::pair(1, 1), {2, 3}, {4, 10}, {11, 200}})
      steps.add(Json::map({{"min_rank", first}, {"max_rank", last}, {"reward", "1|1000"}}));
    // All 50 celebrations are done, which matches the limit at the end of the reply, so none is
    // left.
    const Json record = Json::map({{"treasure", treasures}, {"cheers", 0}, {"rank_reward", 0}, {"done", 50}});
    answer("getAct170Info", ok(record, Json::array(), steps, Json::array(), rank, 3, 50));
    enter();
  }
  std::string steps() {
    // This goes from the entry over the ranking to the rewards. Each tap needs its 0.6 seconds
    // before the next button can be used. On a second call the button is hidden and the rows are
    // read at once.
    if (part("btn_goto_rank").shown()) tap("btn_goto_rank"), pass(0.6), tap("btn_reward"), pass(0.6);
    std::string all;
    for (int row = 1; row <= 4; ++row) {
      const Widget step = cell("list_reward", row);
      // The first sign that shows decides: lost, then taken, then the button with its own words.
      all += step["lbl_get"].shown() ? "lost " : step["img_get"].shown() ? "taken " : step["btn_get"].shown() ? step["btn_get"].text() + " " : "- ";
    }
    return all;
  }
};

TEST_F(Treasures, ACelebrationBringsAPrize) {
  enter();
  EXPECT_TRUE(says("已探访到的古代珍宝（18/30）"));
  tap("btn_goto_happy");
  pass(0.6);
  EXPECT_FALSE(part("pnl_entry").shown());
  EXPECT_TRUE(says("当前还可以举国欢庆3次"));
  const int64_t pills = getItemNum(14007);
  answer("gainAct170Reward", ok(12));
  tap("btn_happy");
  pass(0.3);
  // The reply gives just the number 12, and the page finds the five pills for it and books them
  // before the light stops.
  EXPECT_EQ(getItemNum(14007), pills + 5);
  for (int tenth = 0; tenth < 60 && !isShow("when_getNewToys"); ++tenth) pass(0.1);
  EXPECT_TRUE(isShow("when_getNewToys"));
  // One celebration is used up: three become two for him, and the common count rises to 13.
  EXPECT_TRUE(says("当前还可以举国欢庆2次") && says("举国欢庆上限次数(13/50)"));
}

TEST_F(Treasures, ANewDayLeavesHimWhereHeIs) {
  enter();
  tap("btn_goto_rank");
  pass(0.6);
  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime()));
  pass(4);
  // The new day makes the page ask again, once on entering and once after midnight, without
  // throwing him back to the entry. Only opening it anew does that.
  EXPECT_EQ(times("getAct170Info"), 2);
  EXPECT_TRUE(part("pnl_rank").shown() && !part("pnl_entry").shown());
  enter();
  EXPECT_TRUE(part("pnl_entry").shown() && !part("pnl_rank").shown());
}

TEST_F(Treasures, NothingIsWonUnseen) {
  answer("getAct170Info", refuse("稍后再试"));
  enter();
  tap("btn_goto_happy");
  pass(0.6);
  tap("btn_happy");
  // Without the page's data a tap must send nothing, since there would be nothing to show the
  // prize with.
  EXPECT_EQ(times("gainAct170Reward"), 0);
}

TEST_F(Treasures, TheFirstAreRewarded) {
  find(29, -1);
  EXPECT_TRUE(says("举国欢庆次数已用完"));
  // With 29 treasures he is one short of 30. The first two steps are lost, as the reply names the
  // third as the first one open.
  EXPECT_EQ(steps(), "lost lost 未达成 - ");
  find(30, 12);
  // Place 12 belongs to the step from 11 to 200, so the third is lost as well and the fourth can
  // be taken.
  EXPECT_EQ(steps(), "lost lost lost 领取 ");
  find(31, 7);
  // Place 7 lies in the step from 4 to 10. The one after it shows nothing at all.
  EXPECT_EQ(steps(), "lost lost 领取 - ");
  answer("gainAct170RankReward", ok(Json::array()));
  tap(cell("list_reward", 3)["btn_get"]);
  pass(0.3);
  EXPECT_EQ(times("gainAct170RankReward"), 1);
  // The rewards are still in view, so the row has to change there without the page being opened
  // again.
  EXPECT_EQ(steps(), "lost lost taken - ");
}

TEST_F(Treasures, LieInTheCastlesOnTheMap) {
  GameUI::switchToMyCastle();
  pass(1);
  // Badges are looked up by the castle they belong to, so the map has to show his own castle
  // first.
  const Widget badge = overlays::find("treasures", Uinfo::getCastleId());
  ASSERT_TRUE(badge);
  EXPECT_EQ(badge["lbl_coin"].text(), "18");
  tap(badge["btn_item"]);
  EXPECT_TRUE(says("您的城池储藏了18枚古代珍宝"));
  EXPECT_TRUE(says("城池被击飞会损失7枚古代珍宝"));
}

}  // namespace
