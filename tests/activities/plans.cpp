// What pays itself back: the plans of growth and ascension, colonies, and recharging day by day.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "game/player/kept.h"
#include "game/player/records.h"
#include "game/ui/lists.h"
#include "tests/activities/activity_stage.h"

namespace {

class Plans : public ActivityStage {
 protected:
  std::string button(int row) const {
    const Widget made = cell("list_reward", row);
    return made["img_get"].shown() ? "-" : made["btn_get"].text();
  }
  void claim(int row) {
    tap(cell("list_reward", row)["btn_get"]);
    pass(1);
  }
};

TEST_F(Plans, GrowthIsBoughtBeforeItPays) {
  const int64_t gold = getItemNum(GOLD);
  enter(115);
  claim(1);
  EXPECT_TRUE(says("开启升级任务，才可享受元宝奖励。"));
  tap("btn1");
  pass(0.3);
  tap("btn_buy");
  pass(0.3);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 1000);
  EXPECT_FALSE(part("btn_buy"));
  claim(1);
  EXPECT_EQ(getItemNum(GOLD), gold - 500);
  EXPECT_EQ(button(8), "-");                               // the claimed one stands last
}

TEST_F(Plans, ARefusedPurchaseSaysWhy) {
  struct Case {
    int vip;
    int64_t gold;
    const char* says;
    bool leadsToGold;
  };
  constexpr Case kCases[] = {{3, 5000, "VIP等级不到4级", true}, {4, 999, "元宝不足", true}, {4, 5000, "活动已关闭", false}};
  answer("startAct115Task", refuse("活动已关闭"));
  for (const Case& each : kCases) {
    SCOPED_TRACE(each.says);
    changing(InfoType::PLAYER).set("vip", each.vip);
    changing(InfoType::PLAYER).set("ugold", each.gold);
    enter(115);
    tap("btn_buy");
    pass(0.3);
    tap("btn_yes");                                        // only the server knows whether he may
    pass(0.3);
    EXPECT_TRUE(says(each.says));
    tap("btn1");
    pass(0.3);
    EXPECT_EQ(isShow("VIP"), each.leadsToGold);
    DialogManager.closeAllDialog();
  }
}

TEST_F(Plans, AscensionGivesTheSecondRewardWhenTheLevelIsReached) {
  enter(169);
  const int64_t gold = getItemNum(GOLD);
  claim(1);                                                // of level 70 only the second is left
  EXPECT_EQ(getItemNum(GOLD), gold + 1600);
  EXPECT_EQ(sent("getAct169Award"), Json::array({2}));
  claim(5);                                                // of level 120, whose second one needs VIP 13
  EXPECT_EQ(getItemNum(GOLD), gold + 4100);
  EXPECT_EQ(button(5), "未达成");
  EXPECT_EQ(cell("list_reward", 5)["lbl_vip"].text(), "VIP13");
  for (int step = 0; step < 4; ++step) claim(1);
  EXPECT_EQ(getItemNum(GOLD), gold + 4100 + 3000 + 3900 + 5100 + 6300);
  EXPECT_EQ(button(1) + button(2), "未达成-");                // nothing calls him any more
  EXPECT_FALSE(rows::find(Uinfo::getInfoFromLocal(InfoType::ACTIVITY), "aid", 169)["redspot"].flag());
}

TEST_F(Plans, ColoniesYieldOnFiveDays) {
  const auto calls = [] { return Uinfo::getActivityInfo(109)["redspot"].whole(); };
  EXPECT_EQ(calls(), 1);                                   // before he has looked at them
  enter(109);
  tap("btn_action");                                       // the third day of the first one
  pass(0.3);
  EXPECT_EQ(text("lbl_state"), "今日已领取");
  const int64_t gold = getItemNum(GOLD);
  tap("btn_tab_3");
  tap("btn_action");
  pass(0.3);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 500);
  EXPECT_EQ(text("lbl_state"), "可领取");
  tap("btn_action");
  pass(0.3);
  EXPECT_EQ(sent("gainAct109Reward"), Json::array({3}));
  EXPECT_EQ(text("lbl_state"), "今日已领取");

  answer("getAct109Info", ok(Json::array(), Json::parse(R"({"info":"0,0,1,1,1,1,1;0,0,1,1;0,0,0,0,0,0,0","day1":9,"day2":1,"day3":0})")));
  enter(109);
  EXPECT_TRUE(says("农屯元宝已返还"));
  EXPECT_EQ(text("lbl_state"), "活动已结束");
  tap("btn_tab_2");
  EXPECT_EQ(text("lbl_state"), "可领取");                     // its flags are odd, so none counts
}

TEST_F(Plans, DescribeWhatTheyBringInAWindow) {
  enter(109);
  tap(cell("pnl_1", 1));
  EXPECT_TRUE(isShow("ItemDetailDesc"));
  DialogManager.closeDialogByName("ItemDetailDesc");
  enter(106);
  tap(cellAt(cell("list_reward", 1)["pnl_reward"], 1));
  EXPECT_TRUE(isShow("ItemDetailDesc"));
}

TEST_F(Plans, ADayOpensAfterTheOneBefore) {
  const int64_t now = getSvcTime(), yesterday = now - 86400;
  struct Case {
    std::string second;
    const char* third;
    int first, row;                                        // where the first and the third day stand
  };
  const Case cases[] = {{"", "第3天解锁", 1, 3},
                        {fmt::format("1,{}", now), "第3天解锁", 2, 3},
                        {fmt::format("2,{}", now), "明日解锁", 1, 2},
                        {fmt::format("1,{}", yesterday), "今日未充值", 2, 3},
                        {fmt::format("2,{}", yesterday), "今日未充值", 1, 2}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.second);
    Json days = Json::array();
    for (int day = 0; day <= 3; ++day)
      days.add(Json::map({{"day", day}, {"need_gold", 100}, {"reward", "1|5"}, {"avalue", day == 2 ? each.second : day == 0 ? "2,5" : ""}}));
    answer("getAct144Info", ok(days, 100, 0));
    enter(144);
    EXPECT_EQ(button(each.row), each.third);
    EXPECT_EQ(button(each.first), "今日未充值");                // whatever he has paid
  }
  const int asked = times("getAct144Info");
  tap("btn_charge");
  pass(0.3);
  DialogManager.closeDialogByName("VIP");
  pass(0.3);
  EXPECT_EQ(times("getAct144Info"), asked + 1) << "what he has paid may come late";
}

}  // namespace
