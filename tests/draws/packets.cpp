// Red packets and the wishing well.
#include "game/config/ids.h"
#include "game/draws/lights.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "tests/stage.h"

namespace {

// Checks two activities: packets opened with draws earned by recharging, and a well that takes
// gold and gives back more. The first tests look at the planned steps of the light alone. The
// others open a page by its number, fix replies or let the server draw, and compare the purse at
// once and the windows later. Both pages have to keep the player from a second action until the
// first has been answered and shown.
TEST(LightOverPackets, PassesTwiceOverTheClosedOnes) {
  std::string way;
  for (const LightStep& step : lightOverPackets({2, 3, 5, 7}, 5)) way += std::to_string(step.cell);
  // Two rounds over the four closed packets make eight steps, and three more lead to 5, eleven in
  // all.
  EXPECT_EQ(way, "23572357235");
  // A single packet is passed twice and then lit once more. A target that isn't among the closed
  // ones gives no steps at all.
  EXPECT_EQ(lightOverPackets({4}, 4).size(), 3);
  EXPECT_TRUE(lightOverPackets({2, 3}, 1).empty());

  const std::vector<LightStep> whole = lightOverPackets({1, 2, 3, 4, 5, 6, 7, 8}, 8);
  std::vector<int> last;
  for (size_t step = whole.size() - 5; step < whole.size(); ++step) last.push_back(whole[step].updates);
  // The last five waits never get shorter, so the light slows down before it stops.
  EXPECT_EQ(last, (std::vector{3, 8, 16, 24, 24}));
}

class Packets : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void enter(int aid) {
    // Page 187 is opened with the group anniversary2, the others with an empty one.
    showDialog("ActivityList", aid, Json(), aid == 187 ? "anniversary2" : "");
    pass(0.3);
  }
  // What has been recharged, with steps at 100, 300 and 600, and so many of four packets open.
  static Json info(int charged, const Json& opened) {
    Json packets = Json::array(), steps = Json::array();
    for (int packet = 0; packet < 4; ++packet) packets.add(Json::map({{"grand", packet == 2 ? 1 : 0}, {"reward", "10|18"}}));
    for (const int step : {100, 300, 600}) steps.add(Json::map({{"charge", step}}));
    return ok(packets, steps, opened, charged);
  }
};

TEST_F(Packets, EachDrawOpensOne) {
  // A charge of 350 has passed the steps at 100 and 300, which makes two draws. One packet is
  // open, so one draw is left, and 600 is the next step.
  answer("getAct167Info", info(350, Json::array({0, 1, 0, 0})));
  answer("doAct167", ok(3, Json::array({Json::map({{"itemid", GOLD}, {"count", 18}})})));
  enter(167);
  EXPECT_TRUE(says("当前可抽次数：1") && says("当前进度：350/600") && says("充满600可获得1次抽红包机会"));
  const int64_t gold = getItemNum(GOLD);
  // Set by hand, so that finding it gone below proves that the draw has cleared it.
  setRedSpot(167, true);
  tap("btn_choose");
  pass(0.2);
  // The 18 gold are booked at once, while the window has to wait for the light.
  EXPECT_EQ(getItemNum(GOLD), gold + 18);
  EXPECT_FALSE(isShow("Activity167_get_reward"));
  pass(6);
  ASSERT_TRUE(isShow("Activity167_get_reward"));
  EXPECT_FALSE(Activity{Uinfo::getActivityInfo(167)}.calls());
  EXPECT_TRUE(leaveTopDialog());                           // as by its button
  pass(0.1);
  EXPECT_TRUE(isShow("RewardWindow"));
  tap("btn_ok");
  // The number is the packet named in the reply to the draw.
  EXPECT_TRUE(part("img_opened3").shown());
  tap("btn_choose");
  EXPECT_TRUE(says("当前没有可抽取次数"));
  EXPECT_EQ(times("doAct167"), 1);

  // All three steps are reached and three packets are open, so no draw is left although the fourth
  // is closed.
  answer("getAct167Info", info(600, Json::array({1, 1, 1, 0})));
  enter(167);
  EXPECT_TRUE(says("今日的抽红包次数已用尽") && says("当前进度：600/600"));
}

TEST_F(Packets, AWishNeedsItsPrice) {
  answer("getAct187Info", refuse("稍后再试"));
  enter(187);
  answer("getAct187Info", ok(0, 88, Json::map({{"lower_bound", 100}, {"upper_bound", 288}})));
  // The page opened without a price because its request was refused. This tap must fetch one and
  // must not make a wish yet.
  tap("btn_wish");                                         // asks for the price
  pass(0.3);
  EXPECT_EQ(text("lbl_one_gold"), "88元宝");
  EXPECT_EQ(times("doAct187"), 0);
}

TEST_F(Packets, NobodyLeavesTheWellBeforeItAnswers) {
  enter(187);
  tap("btn_wish");
  tap("btn_yes");
  pass(0.2);
  EXPECT_TRUE(part("shield"));                             // no touches while the well answers
  // The result is true although the page stays, so true doesn't mean here that something was
  // closed.
  EXPECT_TRUE(leaveTopDialog());                           // nor the escape key
  EXPECT_TRUE(isShow("ActivityList"));
  pass(2);
  EXPECT_FALSE(part("shield"));
  // Only the beginning of the words is compared, as the server draws the amount.
  EXPECT_TRUE(says("获得元宝数X"));
}

TEST_F(Packets, WishesArePaidAndCounted) {
  enter(187);
  for (const auto& [price, least, most] : {std::tuple(88, 100, 288), std::tuple(288, 320, 880), std::tuple(888, 960, 2880)}) {
    EXPECT_EQ(text("lbl_one_gold"), fmt::format("{}元宝", price));
    const int64_t gold = getItemNum(GOLD);
    tap("btn_wish");
    if (price == 88) {
      EXPECT_TRUE(says("是否消耗88元宝进行许愿"));
      tap("CheckBox_close");                               // the others need no question
      tap("btn_yes");
    }
    pass(0.2);
    // The price is added back to the change of the purse: if it grows by 50 after a wish for 88,
    // the well gave 138, which lies within 100 to 288.
    const int64_t won = getItemNum(GOLD) - gold + price;
    EXPECT_TRUE(won >= least && won <= most);
    // This lets the shield over the page go away, or the next tap would be lost.
    pass(3);
  }
  EXPECT_EQ(text("lbl_one_gold"), "已没有许愿机会");
  tap("btn_wish");
  pass(0.2);
  // The fourth tap sends nothing, so three requests remain.
  EXPECT_EQ(times("doAct187"), 3);
}

}  // namespace
