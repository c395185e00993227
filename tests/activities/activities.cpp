// The list of activities with its pages, as the calendar of the local game fills it.
#include "server/activities.h"

#include <set>

#include "engine/host/window.h"
#include "engine/time.h"
#include "game/activities/calendar.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/remedy.h"
#include "game/shell/game_ui.h"
#include "game/ui/lists.h"
#include "tests/activities/activity_stage.h"

namespace {

// Start and end are seconds from now, by the clock of the client: -10 has just begun, 7300 is
// still to come. Without an end it lasts one more day.
Json activity(int aid, int64_t start, int64_t end = 86400) {
  return Json::map({{"aid", aid}, {"startts", getSvcTime() + start}, {"endts", getSvcTime() + end}});
}

class Activities : public ActivityStage {
 protected:
  // Reads the rows from the first until a cell is missing. Each title is followed by a space, the
  // last one too, which the expected strings have to match.
  std::string titles() const {
    std::string all;
    for (int row = 1; const Widget made = cell("list_act", row); ++row) all += made["lbl_name"].text() + " ";
    return all;
  }
  // A title that isn't in the list counts as not red, so an EXPECT_FALSE with it doesn't prove
  // that the row is there.
  bool isRed(std::string_view title) const {
    for (int row = 1; const Widget made = cell("list_act", row); ++row)
      if (made["lbl_name"].text() == title) return isRed(row);
    return false;
  }
  // Asks first whether the row has a red point at all, and only then whether it is shown.
  bool isRed(int row) const { return cell("list_act", row)["pnl_point"].has("red_point") && cell("list_act", row)["red_point"].shown(); }
};

TEST_F(Activities, TheListKeepsWhatHeChoosesBeforeItIsBroughtUpToDate) {
  // With the answers held back he can tap a row while the old list still stands. Six seconds let
  // the late ones arrive, and they must not throw him back to page 150.
  server.answerLate(2);
  showDialog("ActivityList");
  tap(cell("list_act", "主城升级"));
  pass(6);
  EXPECT_TRUE(isShow("Activity112") && !isShow("Activity150"));
}

// The first array of the answer holds what runs, the second what is announced. Of the six entries
// in the first only 150 and 121 make a row, and 1002 stands last.
TEST_F(Activities, StandByWeightAndLeadToTheirPages) {
  // 10001 and 185 have no title, 187 belongs to the anniversary; one record is odd; 1002 is only announced, so its weight doesn't help it.
  answer("getAllActivity",
         ok(Json::array({activity(121, -10), activity(10001, -10), activity(150, -86400), "odd", activity(187, -10), activity(185, -10)}),
            Json::array({activity(1002, 7300)})));
  enter(0);
  EXPECT_EQ(titles(), "签到奖励 作坊加速 首充礼包 ");
  EXPECT_TRUE(isShow("Activity150"));
  EXPECT_FALSE(isRed(1));                                  // a day old: no longer new
  EXPECT_TRUE(isRed(2));

  // While the list is open, the wish for gold is described by the page he is on. The same wish is
  // asked again below, once the list is closed, and then names no activity.
  const Source wish{.screen = UI_TYPE::BUILDING, .building = BuildingType::SHOP};
  EXPECT_TRUE(getResourceDetailInfo(wish).starts_with("活动-150-签到奖励"));   // what he saw when he wanted gold

  tap(cell("list_act", 3));
  // 7300 seconds are two hours and 100 seconds, of which the message names the hours. The tap only
  // tells him this, and page 150 stays open.
  EXPECT_TRUE(says("本次活动还有“2小时”开启"));
  EXPECT_TRUE(isShow("Activity150"));
  tap(cell("list_act", 2));
  EXPECT_FALSE(isShow("Activity150"));
  EXPECT_FALSE(isRed(2));                                  // he has seen it

  // A call to page 150 has to wait as long as the mouse is over the frame. Three seconds change
  // nothing; once the mouse is gone, one is enough.
  hostEvents().mouse = part("pnl_act_frame").node()->toWorld({9, 9});
  push(58, 150);                                           // there is something to do
  pass(3);
  EXPECT_FALSE(isShow("Activity150")) << "not under the mouse";
  hostEvents().mouse.reset();
  pass(1);
  EXPECT_TRUE(isShow("Activity150"));
  pass(1);
  // 187 isn't among the rows of this list, so the call must neither move him nor hold up his next
  // tap.
  push(58, 187);                                           // that one stands in another list: he goes on here
  pass(0.3);
  tap(cell("list_act", 2));
  EXPECT_FALSE(isShow("Activity150"));

  // Now 1002 has begun and is the only one left. As 150 is gone from the answer, the list has to
  // open another page by itself.
  answer("getAllActivity", ok(Json::array({activity(1002, -10)})));
  push(8);                                                 // his activity is over
  pass(0.3);
  EXPECT_EQ(titles(), "首充礼包 ");
  EXPECT_TRUE(isShow("Activity1002"));
  tap("btn_close");
  EXPECT_FALSE(isShow("Activity1002"));
  EXPECT_FALSE(getResourceDetailInfo(wish).starts_with("活动"));

  // The same answer fills two lists: opened for the anniversary it shows 187 alone, and 150 is
  // left to the normal one.
  answer("getAllActivity", ok(Json::array({activity(187, -10), activity(150, -10)})));
  showDialog("ActivityList", Json(), Json(), "anniversary2");
  pass(0.3);
  EXPECT_EQ(titles(), "许愿池 ");

  // A refusal shows its text but doesn't empty the list: the normal one still has 150 from the
  // answer before, and no longer 1002.
  answer("getAllActivity", refuse("活动正在维护"));
  enter(0);
  EXPECT_TRUE(says("活动正在维护"));
  EXPECT_EQ(titles(), "签到奖励 ");                            // as last heard
}

TEST_F(Activities, EachHasItsTime) {
  // Gathers the ids of what has begun in the three lists of the client. Being a set, it counts an
  // activity once and can be compared whatever the order.
  const auto listed = [] {
    std::set<int> all;
    for (const ActivitySet set : {ActivitySet::Normal, ActivitySet::Anniversary, ActivitySet::Festival})
      for (const Activity& each : activitiesOf(set))
        if (each.hasBegun()) all.insert(each.id());
    return all;
  };
  // With the calendar overruled, what is listed is the full set that the eighty days below are
  // measured by. Then the calendar takes over again.
  server::runAllActivities(true);
  push(8);
  const std::set<int> every = listed();
  server::runAllActivities(false);

  push(8);
  const std::set<int> before = listed();
  // Goes to one second after the next midnight: at 22:00 that is 7201 seconds ahead. No push
  // follows, so the change has to come from the client itself.
  Time::advance(static_cast<double>(Time::midnight(getSvcTime() + 86400) + 1 - getSvcTime()));
  pass(1);                                                 // the list follows by itself
  EXPECT_NE(listed(), before);

  server::Player player{20000, "new"};                     // who comes anew meets them week by week
  const int64_t first = Time::midnight(getSvcTime());
  std::set<int> met;
  int begin = 0;
  // Each day is looked at from noon, twelve hours after its midnight, with the moment of the
  // player set by hand instead of the clock moved.
  for (int day = 0; day < 80; ++day) {
    player.moment = first + day * 86400 + 43200;
    const Json now = server::timetableOf(player).now;
    for (const Json& each : now) {
      met.insert(each["aid"].as<int>());
      // Counts what begins on his very first day or later, as seen on that day. More than one such
      // start fails the test.
      if (day == 0 && each["startts"].whole() >= first) ++begin;
    }
    EXPECT_GE(now.size(), 9) << day;
    EXPECT_LE(now.size(), 35) << day;
  }
  EXPECT_LE(begin, 1);
  for (const int other : {185, 197}) met.erase(other);     // which have buttons of their own, and stand in no list
  // Equality works both ways: whatever can run must come round within eighty days, and nothing may
  // turn up that the client doesn't list.
  EXPECT_EQ(met, every);
}

TEST_F(Activities, SigningInIsDoubledForWhoHasTheLevel) {
  constexpr int kReward = 14009, kCount = 3;               // of the eighth day, which he has claimed but for the double
  const int64_t before = getItemNum(kReward);
  enter(150);
  // He has signed in on eight days, so the ninth reward is one day short, while the eighth still
  // owes him its double.
  tap(cell("sv_reward", 9)["pnl_reward"]);
  EXPECT_TRUE(says("还需累计签到1天"));
  tap(cell("sv_reward", 8)["pnl_reward"]);
  pass(0.3);
  ASSERT_TRUE(isShow("SignInReward"));
  EXPECT_EQ(getItemNum(kReward), before + kCount);         // booked before it is shown
  tap("btn_confirm");
  pass(2);
  EXPECT_FALSE(isShow("SignInReward"));
  tap(cell("sv_reward", 8)["pnl_reward"]);
  pass(0.3);
  // The second tap is answered by the client itself: the command has gone out only once.
  EXPECT_TRUE(says("该奖励已领取"));
  EXPECT_EQ(times("gainAct150Reward"), 1);

  // Goes exactly to midnight. The open page then asks for its info a second time, and the ninth
  // day becomes claimable.
  Time::advance(static_cast<double>(Time::midnight(getSvcTime() + 86400) - getSvcTime()));
  pass(4);                                                 // the page that he has left open turns as well
  EXPECT_EQ(times("getAct150Info"), 2);
  EXPECT_TRUE(cell("sv_reward", 9)["red_point"].shown());
  doLogout();
  pass(0.1);
  logIn("rich");
  enterCity();                                             // the next day greets him
  EXPECT_TRUE(isShow("ActivityList") && isShow("Activity150") && isShow("SignInReward"));
  EXPECT_TRUE(says("本月已累计签到 9 天"));
}

TEST_F(Activities, WhatWasSpentIsRewardedStepByStep) {
  enter(124);                                              // he has spent 1800, and claimed the first of five steps
  // Rows stand by what he can do: first what he can claim, then what he hasn't reached, and what
  // he has taken at the end.
  const auto steps = [this] {
    std::string all;
    for (int row = 1; row <= 5; ++row)
      all += cell("list_reward", row)["img_get"].shown() ? "taken " : cell("list_reward", row)["btn_get"].text() + " ";
    return all;
  };
  EXPECT_EQ(steps(), "领取奖励 领取奖励 未达成 未达成 taken ");
  pass(1);
  EXPECT_TRUE(says("活动结束时间倒计时"));
  // It is row 1 both times, because a claimed step sinks to the end and the next moves up. The red
  // point has to last until the second claim; the last command sent is for step 3.
  for (int step = 0; step < 2; ++step) {
    EXPECT_TRUE(isRed("消费有礼"));
    tap(cell("list_reward", 1)["btn_get"]);
    pass(1);
  }
  EXPECT_EQ(steps(), "未达成 未达成 taken taken taken ");
  EXPECT_EQ(sent("getAct124Reward"), Json::array({3}));

  // An info without content means that nothing is left to claim: the page closes with a message
  // and the list opens another one.
  answer("getAct124Info", ok(Json::map()));
  enter(124);
  EXPECT_TRUE(says("您已成功领取所有奖励！"));
  EXPECT_FALSE(isShow("Activity124"));
  EXPECT_TRUE(isShow("Activity150"));                      // the list goes on
}

TEST_F(Activities, TheFirstRechargeBringsItsGiftOnce) {
  const int64_t gold = getItemNum(GOLD);
  enter(1002);
  tap("btn_just_do_it");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold + 200);
  EXPECT_EQ(text("btn_just_do_it"), "已领取");
  tap("btn_just_do_it");
  EXPECT_EQ(times("gainAct1002Reward"), 1);

  // When its info is refused, the page closes and says so, but the list around it stays.
  answer("getAct1002Info", refuse(""));
  enter(1002);
  EXPECT_TRUE(says("活动已关闭"));
  EXPECT_FALSE(isShow("Activity1002"));
  EXPECT_TRUE(isShow("ActivityList"));
}

TEST_F(Activities, BonusesAreOnlyAnnounced) {
  // With noend set, the page shows no limit, although the record still carries an end of its own.
  Json endless = activity(199, -10);
  endless.set("noend", 1);
  Json alsoEndless = activity(182, -10);
  alsoEndless.set("noend", 1);
  answer("getAllActivity", ok(Json::array({endless, alsoEndless, activity(203, -10)})));
  enter(182);
  EXPECT_EQ(text("lbl_time"), "活动时间:无期限");
  enter(199);
  EXPECT_TRUE(says("活动时间:无期限") && says("扫荡副本掉落的兵书数量翻倍"));
  enter(203);
  EXPECT_TRUE(says("活动期间，流寇掉落迁城令！"));
  // The refusal takes the place of the text about the bonus, while the time of the activity is
  // still shown.
  answer("getActWildDropInfo", refuse("尚未开始"));
  enter(203);
  EXPECT_TRUE(says("尚未开始") && says(Time::text(getSvcTime(), "%Y年")));
  EXPECT_FALSE(says("流寇掉落迁城令"));
}

}  // namespace
