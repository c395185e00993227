// The festival in spring: its plaques, signing in, packs for gold.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "tests/stage.h"

namespace {

class FestivalTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void enter(int plaque) {
    showDialog("SpringFestivalList");
    pass(0.3);
    tap(cell("pnl_tab", plaque)["btn_select"]);
    pass(0.3);
  }
  static Json activity(int aid, int64_t start) {
    return Json::map({{"aid", aid}, {"startts", getSvcTime() + start}, {"endts", getSvcTime() + 86400}, {"redspot", aid == 606}});
  }
};

TEST_F(FestivalTest, ShowsAPlaqueForEachThatRuns) {
  answer("getAllActivity", ok(Json::array({activity(607, 60), activity(604, -9), activity(603, -9), activity(150, -9), activity(606, -9)})));
  showDialog("SpringFestivalList");
  pass(0.3);
  EXPECT_FALSE(cell("pnl_tab", 4));                        // 603 has none
  EXPECT_TRUE(isShow("Activity604"));                      // the first
  EXPECT_TRUE(cell("pnl_tab", 2)["img_redPoint"].shown());
  const Widget locked = cell("pnl_tab", 3);
  EXPECT_EQ(locked["lbl_pre_time"].text(), "00:01:00");
  tap(locked["btn_select"]);
  EXPECT_TRUE(isShow("Activity604"));

  answer("getAllActivity", ok(Json::array()));
  push(8);
  pass(0.3);
  EXPECT_TRUE(says("活动已结束"));
  EXPECT_FALSE(isShow("SpringFestivalList"));
}

TEST_F(FestivalTest, APageThatClosesLeavesItsPlaqueFree) {
  const auto refused = [this] {
    pass(0.3);
    EXPECT_TRUE(says("活动已关闭"));
    tap("btn1");
    pass(0.3);
  };
  const auto tapOn = [this](int plaque) { tap(cell("pnl_tab", plaque)["btn_select"]); };
  answer("getAct607Info", refuse("活动已关闭"));
  answer("getAllActivity", ok(Json::array({activity(606, -9), activity(607, -9)})));
  showDialog("SpringFestivalList");
  pass(0.3);
  for (int again = 0; again < 2; ++again) {
    tapOn(2);
    refused();
    EXPECT_TRUE(isShow("Activity606"));
  }

  answer("getAllActivity", ok(Json::array({activity(607, -9)})));
  push(8);
  refused();
  tapOn(1);                                                // there is no other one
  refused();
  EXPECT_EQ(times("getAct607Info"), 4);
}

TEST_F(FestivalTest, GivesADayAfterTheOther) {
  constexpr int kSeventh = IRON;
  const int64_t before = getItemNum(kSeventh);
  enter(1);
  const auto day = [this](int number) { return cell("pnl_day", number); };
  const auto take = [this](const Widget& gift) {
    tap(gift["item"]);
    pass(0.5);
  };
  EXPECT_TRUE(day(6)["pnl_get"].shown() && day(7)["img_getting"].shown());
  EXPECT_FALSE(day(8)["img_getting"].shown());
  take(day(8));                                            // only tells what it is
  EXPECT_EQ(times("gainAct601Reward"), 0);

  take(day(7));
  EXPECT_EQ(getItemNum(kSeventh), before + 30000);
  ASSERT_TRUE(isShow("SignInReward150"));
  tap("img_title");                                        // anywhere
  pass(2);
  EXPECT_FALSE(isShow("SignInReward150"));
  take(day(8));                                            // that is for tomorrow
  EXPECT_EQ(times("gainAct601Reward"), 1);

  EXPECT_TRUE(cell("pnl_tab", 1)["img_redPoint"].shown());
  take(part("extra_1"));
  EXPECT_EQ(sent("gainAct601Reward"), Json::array({16}));
  EXPECT_TRUE(part("extra_1")["pnl_get"].shown());
  EXPECT_FALSE(cell("pnl_tab", 1)["img_redPoint"].shown());
}

TEST_F(FestivalTest, SellsEachPackOnce) {
  const int64_t gold = getItemNum(GOLD);
  enter(3);
  const auto names = [this] {
    std::string all;
    for (int row = 1; row <= 5; ++row) all += cell("list_reward", row)["lbl_count_price"].text() + " ";
    return all;
  };
  EXPECT_EQ(names(), "3280 68 268 588 1280 ");             // the last and the first are advised
  tap(cell("list_reward", 2)["btn_buy"]);
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(isShow("when_getNewToys2"));
  EXPECT_EQ(getItemNum(GOLD), gold - 68 + 100);
  EXPECT_EQ(names(), "3280 268 588 1280 68 ");
  EXPECT_EQ(cell("list_reward", 5)["btn_buy"].text(), "已购买");
}

}  // namespace
