// Work that is made shorter: for gold, with hourglasses, for nothing.

#include "engine/time.h"
#include "game/city/building_team.h"
#include "game/city/jobs.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

// Shortens running work in the three ways the page offers and checks that the price or item shown
// is what is really taken. open() shows the page for a position, choose() takes one row of the
// hourglasses, left() reads the remaining seconds from the job itself, and job() replaces the
// running work with one of a given length. Answers can be refused or held back to see that nothing
// is used up or bought twice. The page must go when its work ends.
constexpr int kWall = BuildingType::WALL, kFiveMinutes = 13001, kHour = 13002, kHalfDay = 13003;

class SpeedUps : public Stage {
 protected:
  SpeedUps() { enterCity(); }
  void open(int pos = kWall) {
    openSpeedUp(Uinfo::getBinfoByPos(pos), WAY_TYPE::BUILDING_UPDATE_SPEEDUP);
    pass(0.1);
  }
  void choose(int row) {                                   // of the hourglasses
    tap(cell("list", row)["btn"]);
    pass(0.3);
  }
  // Needs a job at the position, since the result of jobAt is used unchecked; call it before the
  // work is finished.
  static int64_t left(int pos = kWall) { return jobAt(pos)->end - getSvcTime(); }
  static void job(const char* more, int64_t seconds) {
    // Doubled braces stand for literal ones. The two plain pairs take the seconds and then further
    // fields, which must therefore begin with a comma or be empty.
    constexpr const char* kRow =
        R"([{{"team_id": 1, "isused": 1, "building_pos": 14, "building_type": 14, "building_level": 25, "finish_left_ts": {}{}}}])";
    BuildingTeam::take(Json::parse(fmt::format(kRow, seconds, more)));
  }
};

TEST_F(SpeedUps, EndTheWorkForThePriceThatShows) {
  open();
  const int64_t gold = getItemNum(GOLD);
  const std::string price = part("now")["lbl_price"].text();
  tap(part("now")["btn"]);
  EXPECT_TRUE(says("花费" + price + "元宝可立刻完成"));
  // Asking costs nothing; the gold goes after btn_yes, and then it must equal the price read
  // beforehand.
  EXPECT_EQ(getItemNum(GOLD), gold);
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(std::to_string(gold - getItemNum(GOLD)), price);
  EXPECT_FALSE(isShow("bd_speed_up") || jobAt(kWall));
  open();                                                  // nothing is left to do there
  EXPECT_FALSE(isShow("bd_speed_up"));
}

TEST_F(SpeedUps, TakeHourglassesFromTheBagOrTheShop) {
  open();
  const int64_t before = left(), held = getItemNum(kFiveMinutes);
  choose(1);
  EXPECT_NEAR(static_cast<double>(before - left()), 300, 1);
  EXPECT_EQ(cell("list", 1)["count"].text(), fmt::format("x{}", held - 1));

  // With none held, the row offers to buy one and use it in a single step.
  changing(InfoType::ITEM).set(std::to_string(kHour), 0);
  pass(0.1);
  const int64_t gold = getItemNum(GOLD), then = left();
  EXPECT_EQ(cell("list", 2)["btn"].text() + cell("list", 2)["lbl_price"].text(), "购买40");
  choose(2);
  EXPECT_TRUE(says("花费40元宝购买并使用一小时沙漏道具"));
  EXPECT_EQ(times("buyGoldShopSells"), 0);
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 40);
  // The hourglass bought is used at once, so none is left over in the bag.
  EXPECT_EQ(getItemNum(kHour), 0);
  EXPECT_NEAR(static_cast<double>(then - left()), 3600, 1);

  answer("useAdvaceItem", refuse("稍后再试"));
  for (int tries = 1; tries <= 2; ++tries) choose(1);
  // One of five minutes, the bought hour and the two refused tries make four. That the second try
  // was sent shows that a refusal does not block the row.
  EXPECT_EQ(times("useAdvaceItem"), 4);
  EXPECT_TRUE(isShow("bd_speed_up") && says("稍后再试"));
  EXPECT_EQ(getItemNum(kFiveMinutes), held - 1);
}

TEST_F(SpeedUps, BuyOnceWhileTheShopThinks) {
  changing(InfoType::ITEM).set(std::to_string(kHour), 0);
  open();
  answer("buyGoldShopSells", Json());                      // never
  choose(2);
  tap("btn_yes");
  // The purchase is still unanswered, so this tap must bring neither a question nor a second
  // order.
  choose(2);
  EXPECT_FALSE(part("btn_yes"));
  EXPECT_EQ(times("buyGoldShopSells"), 1);
}

TEST_F(SpeedUps, ShowWhatIsWorkedOn) {
  const auto reads = [this] {
    const std::string all = shownTexts();
    // Finds the end of the heading's line, so that the line after it, which names the work, can be
    // cut out.
    const size_t start = all.find("加 速") + std::string("加 速\n").size();
    return all.substr(start, all.find('\n', start) - start);
  };
  open();
  EXPECT_EQ(reads(), "城墙 Lv.24 → Lv.25");
  // The same wall at 24 reads differently by kind of work: raising leads to 25, tearing down to 0,
  // and converting to another building at the same level.
  job(R"(, "is_delete": 1)", 500);
  showDialog("bd_speed_up", Uinfo::getBinfoByPos(kWall), 3);
  EXPECT_EQ(reads(), "城墙 Lv.24 → Lv.0");
  job(R"(, "is_alter": 1)", 500);
  showDialog("bd_speed_up", Uinfo::getBinfoByPos(kWall), 3, 2);
  EXPECT_EQ(reads(), "城墙 Lv.24 → 木场 Lv.24");
  open(BuildingType::BARRACKS_FOOT);
  EXPECT_EQ(reads(), "步兵营 Lv.25 ： 招募步兵");
}

TEST_F(SpeedUps, KeepToTheSoldiersWhileTheirBarracksAreRaised) {
  constexpr int kFoot = BuildingType::BARRACKS_FOOT;
  // Raises the barracks while soldiers are trained there, so two works share one position and the
  // way given to openSpeedUp decides which is meant.
  Json row = Json::parse(R"({"team_id": 1, "isused": 1, "building_level": 25, "finish_left_ts": 5000})");
  row.set("building_pos", kFoot), row.set("building_type", kFoot);
  BuildingTeam::take(Json::array({row}));
  openSpeedUp(Uinfo::getBinfoByPos(kFoot), WAY_TYPE::BUYSOLDIER_SPEEDUP);
  pass(0.1);
  EXPECT_TRUE(says("招募"));
  choose(1);
  EXPECT_EQ(sent("useAdvaceItem"), Json::array({kFiveMinutes, 1, 2, kFoot}));
}

TEST_F(SpeedUps, LeaveWithTheWork) {
  job("", 3);
  open();
  pass(4);
  EXPECT_FALSE(isShow("bd_speed_up"));
}

TEST_F(SpeedUps, AskBeforeTimeIsWasted) {
  const int64_t held = getItemNum(kHalfDay);
  // Half a day is 43200 seconds; with 5400 left, 37800 would be lost, so the page has to ask
  // first.
  job("", 5400);
  open();
  choose(3);
  EXPECT_TRUE(says("选择加速的时间超出剩余时间大于1分钟以上，请确认是否使用"));
  tap("btn_no");
  job("", 43200 - 30);                                     // half a minute is no waste
  choose(3);
  // The first choice ended with btn_no and sent nothing; the second exceeds the rest by 30 seconds
  // and is sent without a question.
  EXPECT_EQ(times("useAdvaceItem"), 1);
  EXPECT_EQ(getItemNum(kHalfDay), held - 1);
}

TEST_F(SpeedUps, UseNothingUpWhereTheEndIsFree) {
  const int64_t held = getItemNum(kHour);
  Time::advance(5400 - 600);                               // his VIP level spares him the rest
  BuildingTeam::call_refreshWithSvc(session());
  pass(0.3);
  open();
  EXPECT_TRUE(part("now")["btn"].text() == "免费" && !part("now")["pnl_price"].shown());
  // Choosing an hourglass here takes the free way instead. Even when that is refused, no hourglass
  // may be spent and no success may be announced.
  answer("BuildingLvUpNowFree", refuse("..."));
  choose(2);
  EXPECT_TRUE(says("无法免费加速"));
  EXPECT_FALSE(says("免费加速成功！") || isShow("bd_speed_up"));
  EXPECT_EQ(getItemNum(kHour), held);
}

}  // namespace
