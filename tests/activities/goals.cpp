// Pages of steps to claim, each as the wire of its activity names them.
#include "game/config/ids.h"
#include "game/items/items.h"
#include "tests/activities/activity_stage.h"

namespace {

class Goals : public ActivityStage {
 protected:
  std::string steps() const {                              // their buttons, in order
    std::string all;
    for (int row = 1; const Widget made = cell("list_reward", row); ++row) all += made["img_get"].shown() ? "- " : made["btn_get"].text() + " ";
    return all;
  }
};

TEST_F(Goals, AreClaimedOnEachPage) {
  struct Page {
    int aid;
    const char *before, *command;
    int row, sent, item;
    const char* after;
  };
  constexpr Page kPages[] = {
      {123, "领取 领取 领取 - ", "getAct123Reward", 1, 2, GOLD, "领取 领取 - - "},
      {113, "- 领取奖励 领取奖励 未达成 ", "getAct113Reward", 2, 1, GOLD, "- - 领取奖励 未达成 "},
      {114, "领取 未达成 未达成 - ", "getAct114Reward", 1, 2, 16003, "未达成 未达成 - - "},
      {130, "- 领取 领取 未达成 ", "getAct130Reward", 3, 3, GOLD, "- 领取 - 未达成 "},
      {126, "领取 未达成 ", "getAct126Reward", 1, 2, 11017, "- 未达成 "},
      {106, "- 领取奖励 领取奖励 领取奖励 未达成 未达成 ", "gainChargeReward", 2, 2, GOLD, "- - 领取奖励 领取奖励 未达成 未达成 "}};
  for (const Page& page : kPages) {
    SCOPED_TRACE(page.aid);
    enter(page.aid);
    EXPECT_EQ(steps(), page.before);
    const int64_t had = getItemNum(page.item);
    tap(cell("list_reward", page.row)["btn_get"]);
    pass(1);
    EXPECT_EQ(sent(page.command), Json::array({page.sent}));
    EXPECT_EQ(steps(), page.after);
    EXPECT_GT(getItemNum(page.item), had);
  }
  enter(126);                                              // the free supply stands above its goals
  tap(part("img_btn_bg")["btn_get"]);
  pass(0.5);
  EXPECT_EQ(sent("getAct126Reward"), Json::array({1}));
  EXPECT_FALSE(part("img_btn_bg"));
}

TEST_F(Goals, ReadWhatTheWireSays) {
  // 80 lords of VIP 1, 30 of 3 and 25 of 5: whoever is above a level counts for it.
  answer("getAct113Info", ok(Json::map({{"vip_level_num", "1|100,3|56"}, {"rewards", "1|5"}}), Json::map({{"avalue", ""}}),
                             Json::parse(R"([{"vip":1,"num":80},{"vip":3,"num":30},{"vip":5,"num":25}])")));
  enter(113);
  EXPECT_EQ(steps(), "领取奖励 未达成 ");
  EXPECT_TRUE(says("全服VIP1到达100人  135/100"));
  EXPECT_TRUE(says("全服VIP3到达56人  55/56"));

  answer("getAct126Info", ok(Json::parse(R"({"avalue":2301,"cfg":[
      {"id":2,"type":1,"status":0,"type_params":"1001,12,2","dovalue":1,"reward":"1|5"},
      {"id":3,"type":1,"status":0,"type_params":"1001,29,1","dovalue":0,"reward":"1|5"},
      {"id":4,"type":1,"status":0,"type_params":"","reward":"1|5"}]})")));
  enter(126);
  EXPECT_TRUE(says("州府乃富国之基"));
  EXPECT_TRUE(says("攻占2座州郡领取中兴奖励  1/2"));
  EXPECT_TRUE(says("血战攻占洛阳领取霸业奖励  0/1"));
  EXPECT_FALSE(part("pnl_free"));                          // nothing to hand out
  answer("getAct126Info", ok(Json::parse(R"({"avalue":1301})")));
  enter(126);
  EXPECT_TRUE(says("郡县乃立国之本") && says("攻占2座州郡领取中兴奖励  1/2")) << "what isn't told stays";

  answer("getAct123Info", ok(Json::parse(R"({"charge":300,"info":"3|1","reward":[
      {"id":1,"gold":300,"reward":"1|5"},{"id":2,"gold":301,"reward":"1|5"},{"id":3,"gold":60,"reward":"1|5"}]})")));
  enter(123);
  EXPECT_EQ(steps(), "领取 去充值 - ");
  tap(cell("list_reward", 2)["btn_get"]);
  EXPECT_EQ(times("getAct123Reward"), 0);
}

TEST_F(Goals, StayWhenAClaimBringsNoInfo) {
  for (const int aid : {124, 144}) {
    SCOPED_TRACE(aid);
    answer(fmt::format("getAct{}Reward", aid), ok("1|5"));
    enter(aid);
    tap(cell("list_reward", 1)["btn_get"]);
    pass(1);
    EXPECT_TRUE(isShow("ActivityList") && cell("list_reward", 1));
    EXPECT_FALSE(says("您已成功领取所有奖励"));
    EXPECT_EQ(times(fmt::format("getAct{}Info", aid)), 2);
  }
}

TEST_F(Goals, TheNextOfEightStandsAboveTheBoard) {
  const auto board = [this] {
    std::string all;
    for (int card = 1; const Widget made = cell("scv_award", card); ++card) all += made["lb_cost"].text().substr(12) + " ";
    return all;
  };
  enter(158);
  EXPECT_EQ(board(), "1000元宝 2000元宝 5000元宝 10000元宝 20000元宝 50000元宝 500元宝 300元宝 ");
  const int64_t gold = getItemNum(GOLD);
  for (int step = 0; step < 2; ++step) {
    tap("btn_get");
    pass(0.5);
  }
  EXPECT_EQ(sent("gainAct158Reward"), Json::array({4}));
  EXPECT_EQ(getItemNum(GOLD), gold + 700);
  EXPECT_TRUE(says("累计充值5000元宝可领取以下奖励"));
  EXPECT_TRUE(part("btn_charge").shown());                 // this one is still to be reached
  EXPECT_FALSE(part("btn_get").shown());
}

TEST_F(Goals, NothingCanBeClaimedBeforeItIsKnown) {
  enter(158);
  ASSERT_TRUE(part("btn_get"));
  answer("getAct158Info", refuse("稍后再试"));
  enter(158);
  EXPECT_FALSE(part("btn_get"));
}

}  // namespace
