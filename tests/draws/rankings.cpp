// Rankings of activities: who stands there, and what a place brings.
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "game/player/lord.h"
#include "tests/activities/activity_stage.h"

namespace {

// Reads ranking pages as text and compares them line by line. rowOf() gives one row of the
// ranking, rewards() turns to the rewards and writes one word for each step, and stand() lays down
// a whole ranking for activity 306 and opens it. The tests cover his own row, which steps can be
// taken, when the activity stops calling for him, and two rankings whose replies have another
// shape. Since rewards() leaves the page on the rewards, a test that needs the first view again
// has to reopen it.
class Rankings : public ActivityStage {
 protected:
  bool calls(int aid) const { return Activity{Uinfo::getActivityInfo(aid)}.calls(); }
  std::string rowOf(int number) const {
    const Widget row = cell("list_rank", number);
    return fmt::format("{} {} {}", row["lbl_rank"].text(), row["lbl_name"].text(), row["lbl_reward"].text());
  }
  std::string rewards() {
    // The button is there only in the view of the ranking, so a second call reads on without
    // tapping.
    if (part("btn_reward").shown()) tap("btn_reward"), pass(0.6);
    std::string all;
    // The loop ends at the first row that doesn't exist. A label for later wins over a mark for
    // taken, and that over a button, whose own words are used.
    for (int number = 1; const Widget row = cell("list_reward", number); ++number)
      all += row["lbl_get"].shown() ? "later " : row["img_get"].shown() ? "taken " : row["btn_get"].shown() ? row["btn_get"].text() + " " : "- ";
    return all;
  }
  // Others stand on the first places; he is at that one, and has been at a better.
  void stand(int rank, int best, int64_t opens, int others = 10) {
    Json lords = Json::array(), steps = Json::array();
    // The lords are sent from last to first, so the rows stand in order only if the page sorts
    // them.
    for (int lord = others; lord >= 1; --lord)
      lords.add(Json::map({{"rank", lord}, {"uid", 90000 + lord}, {"uname", fmt::format("甲{}", lord)}, {"ustate", 1}, {"value", 1000.5 - lord}}));
    for (const auto& [first, last] : {std::pair(1, 1), {2, 3}, {4, 10}, {11, 50}, {51, 100}})
      steps.add(Json::map({{"min_rank", first}, {"max_rank", last}, {"reward", "1|1000"}}));
    answer("getActRankInfo", ok(Json::map({{"act_info", Json::map({{"reward_ts", opens}, {"desc", "a|锻造次数"}, {"avalue", "0,0,0,0,1"}})},
                                           {"act_params", Json::map({{"base_qua", 2}})},
                                           {"cfg", steps},
                                           {"me_info", Json::map({{"rank", rank}, {"value", 2}, {"history_rank", best}})},
                                           {"rank_info", lords}})));
    // The list of activities holds just this one, with an end far ahead, so that the page can be
    // opened.
    answer("getAllActivity", ok(Json::array({Json::map({{"aid", 306}, {"startts", 1}, {"endts", 4000000000}})})));
    enter(306);
  }
};

TEST_F(Rankings, HoldHisOwnRowAndRewardHisBestPlace) {
  const std::string name = Uinfo::getPlayerName();
  stand(57, 5, getSvcTime() - 1, 14);
  EXPECT_TRUE(says("锻造次数") && says("打造蓝色或蓝色以上品质装备才记录打造次数"));
  EXPECT_EQ(rowOf(2), "2 甲2 第2档奖励");
  // Fourteen others are sent, yet his row is the eleventh: ten are shown before it. Its reward
  // follows his place now, and 57 lies in the fifth step, 51 to 100.
  EXPECT_EQ(rowOf(11), fmt::format("57 {} 第5档奖励", name));
  EXPECT_FALSE(cell("list_rank", 12));
  // His best place, 5, decides here: it reaches the steps 4 to 10 and 11 to 50 but not the first
  // two. The fifth is taken because the fifth mark in avalue is 1.
  EXPECT_EQ(rewards(), "未达成 未达成 领取 领取 taken ");

  stand(0, 0, getSvcTime() - 1);
  // A place of 0 means none, so the row has no number and names no reward.
  EXPECT_EQ(rowOf(11), fmt::format("无 {} ", name));
  EXPECT_EQ(rewards(), "未达成 未达成 未达成 未达成 taken ");

  stand(1, 1, getSvcTime() + 100);
  // The rewards open in 100 seconds, and until then even the step marked as taken says later.
  EXPECT_EQ(rewards(), "later later later later later ");
}

TEST_F(Rankings, CallUntilTheLastRewardIsTaken) {
  enter(301);
  EXPECT_EQ(rowOf(7), fmt::format("7 {} 第3档奖励", Uinfo::getPlayerName()));
  EXPECT_EQ(rewards(), "未达成 未达成 领取 领取 taken taken ");
  const int64_t chests = getItemNum(16005);
  for (const int step : {3, 4}) {
    // It still calls before each of the two, as one reward is left to take even after the first.
    EXPECT_TRUE(calls(301));
    tap(cell("list_reward", step)["btn_get"]);
    pass(0.3);
    EXPECT_EQ(sent("getActRankReward"), Json::array({301, step}));
  }
  // The two steps bring four chests together.
  EXPECT_EQ(getItemNum(16005), chests + 4);
  EXPECT_FALSE(calls(301));
  // Counted before closing, because it is the closing that must ask for the list again.
  const int asked = times("getAllActivity");
  ActivityManager.closeAllDialog();
  pass(0.3);
  EXPECT_EQ(times("getAllActivity"), asked + 1);           // it may be over for him

  showDialog("ActivityList", 301);
  pass(0.3);
  EXPECT_FALSE(part("btn_back").shown());                  // the ranking comes first again
  EXPECT_EQ(rewards(), "未达成 未达成 taken taken taken taken ");
}

TEST_F(Rankings, WithinAStateGiveWhatTheStepNames) {
  // The reply begins with his place, 0 for none. In the last part -1 marks a step not reached and
  // 0 one that can be taken; the third step has no mark and counts as not reached. These steps use
  // rank_min and rank_max, unlike those in stand().
  answer("getAct404Info", ok(0, Json::array(),
                             Json::array({Json::map({{"rank_min", 1}, {"rank_max", 3}, {"reward", "16005|1,402|3"}}),
                                          Json::map({{"rank_min", 4}, {"rank_max", 9}, {"reward", "16004|2"}}), Json::map()}),
                             "-1,0"));
  answer("doAct404", ok());
  enter(404);
  // Nobody else is sent, so his own row is the first.
  EXPECT_EQ(rowOf(1), fmt::format("无 {} 无", Uinfo::getPlayerName()));
  EXPECT_EQ(rewards(), "未达成 领取 未达成 ");
  EXPECT_EQ(cell("list_reward", 1)["lbl_rank"].text() + cell("list_reward", 2)["lbl_rank"].text(), "第3名第4~9名");
  const int64_t chests = getItemNum(16004);
  tap(cell("list_reward", 2)["btn_get"]);
  pass(0.3);
  // The reply to doAct404 carries no prizes, so the two chests come from the step's own reward
  // text, 16004|2.
  EXPECT_EQ(getItemNum(16004), chests + 2);
  EXPECT_EQ(rewards(), "未达成 taken 未达成 ");
  EXPECT_FALSE(calls(404));
}

TEST_F(Rankings, AcrossServersAreRewardedByMail) {
  const Json steps = Json::array({Json::map({{"min_rank", 1}, {"max_rank", 100}, {"reward", "1|1"}})});
  const Json first = Json::map({{"rank", 1}, {"uid", 90001}, {"uname", "甲"}, {"sign_name", "星野"}, {"snum", 2}, {"value", 500}});
  answer("getAct186Info", ok(steps, Json::array({first}), Json::map({{"rank", 101}, {"charge", 12.5}})));
  showDialog("ActivityList", 186, Json(), "anniversary2");
  pass(0.3);
  // One step reaches to place 100, so 101 earns nothing, but he still has a row after the others.
  EXPECT_EQ(rowOf(2), fmt::format("101 {} 未上榜", Uinfo::getPlayerName()));
  EXPECT_TRUE(says("星野2") && says("500"));
  // Scores are shown as whole numbers, and 12.5 becomes 13.
  EXPECT_EQ(cell("list_rank", 2)["lbl_score"].text(), "13");
  // The step has neither a button nor a mark, since nothing can be taken by hand here.
  EXPECT_EQ(rewards(), "- ");
  EXPECT_EQ(cell("list_reward", 1)["lbl_rank"].text(), "第1-100名");          // in one line
}

}  // namespace
