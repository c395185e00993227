// Boards on which a light runs to the prize, and what many draws bring besides.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "game/ui/run_light.h"
#include "server/purse.h"
#include "tests/activities/activity_stage.h"

namespace {

// Checks boards where a light circles to the drawn cell, and the extra rewards that a number of
// draws unlocks. The plan of the light is tested alone first, then the pages 160 and 195 are
// played. Cells are found by number; img_light shows that a reward can be taken and img_zhezhaoBG
// that it has been. Page 160 spends talismans and asks for gold when they run short, while 195
// takes gold from the start.
TEST(LightAround, EndsOnTheDrawnCell) {
  for (const int cell : {1, 7, 12}) {
    const std::vector<LightStep> plan = lightAround(12, 23 + cell);
    // The light starts on cell 2 of 12. For cell 7 it takes 30 steps, which are two full rounds
    // and six more, and ends on 7.
    EXPECT_EQ(plan.size(), 23 + cell);
    EXPECT_EQ(plan.front().cell, 2);
    EXPECT_EQ(plan.back().cell, cell);
    // Five steps before the last one the light still runs at full speed.
    EXPECT_EQ(plan[plan.size() - 6].updates, 1);
  }
}

class Rings : public ActivityStage {
 protected:
  Widget ring(int number) const { return part(fmt::format("cell_{}", number)); }
  bool glows(int number) const { return ring(number)["img_light"].shown(); }
  bool isCovered(int number) const { return ring(number)["img_zhezhaoBG"].shown(); }
};

TEST_F(Rings, OneMoreDrawLightsTwoRewards) {
  enter(160);
  EXPECT_EQ(text("lbl_down"), "今日再抽1次可得");
  EXPECT_FALSE(glows(13) || glows(16));
  const int64_t gold = getItemNum(GOLD);
  tap("btn_one");
  pass(0.3);
  EXPECT_FALSE(isShow("when_getNewToys"));
  // Tapping goes on while the light runs, for four seconds at most. Those taps must not draw
  // again, which the count of one request proves.
  for (int tenth = 0; tenth < 40 && !isShow("when_getNewToys"); ++tenth) tap("btn_one"), pass(0.1);
  EXPECT_TRUE(isShow("when_getNewToys"));
  EXPECT_EQ(times("doAct160"), 1);                         // until he has seen it
  EXPECT_EQ(text("lbl_leftNum"), "x15");
  EXPECT_EQ(text("lbl_down"), "点击领取");
  // A single draw makes both rewards ready.
  EXPECT_TRUE(glows(13) && glows(16));
  EXPECT_TRUE(Activity{Uinfo::getActivityInfo(160)}.calls());
  pass(2);

  tap(ring(13));
  pass(0.3);
  EXPECT_TRUE(isShow("SignInReward150"));
  // Taking the first reward moves the words on to the next goal, ten draws away.
  EXPECT_EQ(text("lbl_down"), "今日再抽10次可得");
  DialogManager.closeDialogByName("SignInReward150");
  tap(ring(16));
  pass(0.3);
  DialogManager.closeDialogByName("SignInReward150");
  EXPECT_TRUE(isCovered(16));
  // It stops calling only now that both rewards are taken.
  EXPECT_FALSE(Activity{Uinfo::getActivityInfo(160)}.calls());
  EXPECT_LE(getItemNum(GOLD) - gold, 88);
}

TEST_F(Rings, GoldStandsInForTalismans) {
  // The answer below holds this by reference, so changing it later sets what the next draw costs.
  // It must therefore be set before the tap that confirms.
  int64_t price = 0;
  server.answer("doAct160", [&price](server::Player& player, const Json&) {
    server::payGold(player, price);
    return ok(Json::map({{"id", "12,2,3,4,5,6,7,8,9,10"}, {"reward", "14009|1,14009|1,1|1000"}}));
  });
  enter(160);
  const int64_t gold = getItemNum(GOLD), wine = getItemNum(14009);
  tap("btn_ten");                                          // he has sixteen
  pass(0.3);
  EXPECT_TRUE(isShow("when_getNewToys2"));
  // The reply names 14009 twice with one each, so two are added.
  EXPECT_EQ(getItemNum(14009), wine + 2);
  tap("btn_confirm");
  pass(1);

  // Three talismans are left and a draw costs 50. Ten draws lack seven, and 7 x 50 makes the 350
  // asked for.
  answer("getAct160Info", ok(Json::array(), Json::map({{"ticket_now", 3}, {"all_count", 100}}), 50, 1));
  enter(160);
  EXPECT_TRUE(isCovered(12));
  tap("btn_ten");
  EXPECT_TRUE(says("天师符不足，是否花费350元宝补充抽奖次数"));
  price = 350;
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 350);
  price = 0;
  tap("btn_confirm");
  pass(1);

  answer("getAct160Info", ok(Json::array(), Json::map({{"ticket_now", 1}, {"all_count", 100}}), 50, 1));
  enter(160);
  // Refused only after the page has opened with one talisman. The page has to count that one down
  // by itself, or the next tap would not ask for gold.
  answer("getAct160Info", refuse(""));                     // he draws with his last one, and no new counts come
  tap("btn_one");
  pass(5);
  DialogManager.closeDialogByName("when_getNewToys");
  tap("btn_one");
  EXPECT_TRUE(says("天师符不足，是否花费50元宝购买一次抽奖次数"));
  tap("btn_no");

  tap(ring(17));
  // A reward out of its order is refused on the page, and no request goes out.
  EXPECT_TRUE(says("请按顺序领取奖励！"));
  EXPECT_EQ(times("getAct160Reward"), 0);
}

TEST_F(Rings, EachDayBringsTalismans) {
  keepPeace();
  Time::advance(86400);
  pass(1);
  enter(160);
  // He had sixteen, and the new day adds three.
  EXPECT_EQ(text("lbl_leftNum"), "x19");
  answer("getAct160Info", ok(Json::array(), Json::map(), 50, 0));          // who has neither drawn nor any of them
  enter(160);
  // Missing counts read as 0: x0 and 0 stand side by side here.
  EXPECT_EQ(text("lbl_leftNum") + text("lbl_rightNum"), "x00");
}

TEST_F(Rings, TheSeasonTakesGoldAlone) {
  enter(195);
  EXPECT_EQ(text("lbl_tenTime_cost"), "540");
  EXPECT_TRUE(isCovered(16) && glows(17) && glows(13));
  // Both rewards are ready, so it has to call before each of them and fall silent after the
  // second.
  for (const int reward : {13, 17}) {
    EXPECT_TRUE(Activity{Uinfo::getActivityInfo(195)}.calls());
    tap(ring(reward));
    pass(0.3);
    DialogManager.closeDialogByName("SignInReward150");
  }
  EXPECT_FALSE(Activity{Uinfo::getActivityInfo(195)}.calls());
  answer("doAct195", ok(Json::map({{"id", 3}, {"reward", "1|1000"}}), 60));
  const int64_t gold = getItemNum(GOLD);
  tap("btn_one");                                          // without a question
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 60);
  // The gold is paid already, but a closed page must not open the prize window five seconds later.
  DialogManager.closeDialogByName("ActivityList");         // the light runs no longer
  pass(5);
  EXPECT_FALSE(isShow("when_getNewToys"));
  enter(195);
  tap("btn_ten");
  // One draw goes without a question, ten do not.
  EXPECT_TRUE(says("是否消耗540元宝进行十次赛季寻宝？"));
}

}  // namespace
