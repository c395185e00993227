// Pages that give something by themselves: for the time he stays, at a feast, for tasks of war, for what he spends, for seals.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/activity.h"
#include "game/player/kept.h"
#include "server/mail.h"
#include "tests/activities/activity_stage.h"

namespace {

class ActivityGifts : public ActivityStage {
 protected:
  void take(const Widget& button) {
    tap(button);
    pass(0.5);
  }
  static bool calls(int aid) {
    return std::ranges::any_of(allActivities(), [aid](const Activity& each) { return each.id() == aid && each.calls(); });
  }
  void clockAt(int hour) {
    Time::Calendar now = Time::calendar(getSvcTime());
    now.hour = hour, now.minute = 0, now.second = 0;
    Time::advance(static_cast<double>(Time::stamp(now) + 86400 - getSvcTime()));
    pass(1);                                               // what begins that day may call him
  }
};

TEST_F(ActivityGifts, ComeAfterTheirTimeOneByOne) {
  enter(146);                                              // he has played for 400 seconds and had the first
  const auto gift = [this](int row) { return cell("list_reward", row); };
  EXPECT_TRUE(calls(146) && gift(5)["img_get"].shown());
  EXPECT_EQ(gift(1)["lbl_desc"].text(), "在线时间5分钟");
  take(gift(1)["btn_get"]);
  EXPECT_FALSE(calls(146));
  EXPECT_TRUE(says("领奖倒计时\n00:08:"));
  EXPECT_EQ(gift(2)["btn_get"].text(), "未开始");
  passLong(510);
  EXPECT_EQ(gift(1)["btn_get"].text(), "领取");              // by itself
  EXPECT_TRUE(calls(146));
  take(gift(1)["btn_get"]);
  DialogManager.closeDialogByName("ActivityList");
  passLong(880);
  EXPECT_FALSE(calls(146));
  passLong(30);
  EXPECT_TRUE(calls(146));                                 // and while nobody looks
  clockAt(1);
  std::string letter;
  asPlayer([&letter](server::Player& player) {
    for (const Json& mail : server::mailsOf(player))
      if (mail["title"].text() == "在线有礼") letter += mail["content2"].text();
  });
  EXPECT_EQ(letter, "14002|1,16002|1,10|20");              // what nobody has fetched that day
}

TEST_F(ActivityGifts, AreDrunkOnceAtEachFeast) {
  constexpr int kOrder = 11021;
  clockAt(13);
  enter(147);
  const int64_t orders = getItemNum(kOrder), stamina = getItemNum(STAMINA);
  EXPECT_TRUE(calls(147));
  take(part("btn_drink"));
  EXPECT_EQ(getItemNum(kOrder), orders + 1);
  EXPECT_EQ(getItemNum(STAMINA), stamina + 50);
  EXPECT_TRUE(isShow("when_getNewToys"));
  EXPECT_FALSE(calls(147));
  DialogManager.closeDialogByName("when_getNewToys");
  take(part("btn_drink"));
  EXPECT_TRUE(says("主公已经喝过了"));
  clockAt(17);
  enter(147);
  EXPECT_EQ(text("btn_wait"), "晚宴即将开启");
}

TEST_F(ActivityGifts, ARobeForTwoTasks) {
  enter(138);
  EXPECT_TRUE(says("成功参与击飞3次30级或以上的玩家主城") && says("6/8"));
  take(part("btn_get"));
  EXPECT_EQ(text("btn_get"), "已领取");
  tap("btn_get");
  EXPECT_EQ(times("getAct138Reward"), 1);
  answer("getAct138Info", refuse(""));
  enter(138);
  EXPECT_TRUE(says("活动已关闭"));
  EXPECT_FALSE(isShow("Activity138"));
}

TEST_F(ActivityGifts, ForWhatHeSpendsInOnePartOfTheGame) {
  const int64_t gold = getItemNum(GOLD);
  enter(182);
  const auto button = [this](int row) { return cell("list_reward", row)["btn_get"]; };
  take(button(1));
  EXPECT_EQ(getItemNum(GOLD), gold + 500);
  EXPECT_EQ(button(1).text(), "已领取");
  EXPECT_FALSE(calls(182));
  take(button(2));
  EXPECT_TRUE(isShow("ModWash"));
  EXPECT_FALSE(isShow("ActivityList"));

  changing(InfoType::PLAYER).set("ulevel", 45);            // too low for the visits to heroes
  answer("getAct182Info", Json::parse(R"([1, [{"task": 1, "cost": 0, "cost_config": 2000, "gain": 0, "reward": "10|500"}]])"));
  enter(182);
  take(button(1));
  EXPECT_TRUE(says("主公88级时"));
  EXPECT_TRUE(!isShow("HeroVisit") && isShow("ActivityList"));
}

TEST_F(ActivityGifts, ForSeals) {
  constexpr int kSeal = 18004;
  enter(192);
  take(part("btn_get_day"));
  EXPECT_TRUE(says("获得花灯x5"));
  EXPECT_FALSE(calls(192));
  EXPECT_TRUE(says("41/50"));
  tap("btn_get_day");
  EXPECT_EQ(times("getAct192DailyReward"), 1);
  take(cell("list_rewards", 4)["btn_get"]);
  EXPECT_TRUE(says("11/30"));
  EXPECT_EQ(getItemNum(kSeal), 11);
  tap(cell("list_rewards", 4)["btn_get"]);
  EXPECT_EQ(times("doAct192Swap"), 1);
}

TEST_F(ActivityGifts, InBoxesAlongAWayOfSpending) {
  const int64_t gold = getItemNum(GOLD);
  showDialog("ActivityList", 188, Json(), "anniversary2");
  pass(0.5);
  EXPECT_EQ(text("lbl_get_num"), "50");
  take(cell("list_boxs", 3)["btn_box"]);                   // not yet his: shows what it holds
  EXPECT_TRUE(isShow("RewardWindow"));
  DialogManager.closeDialogByName("RewardWindow");
  take(cell("list_boxs", 2)["btn_box"]);
  EXPECT_EQ(getItemNum(GOLD), gold + 200);
  EXPECT_EQ(text("lbl_get_num"), "250");
  EXPECT_TRUE(cell("list_boxs", 2)["img_hasGet"].shown());
  EXPECT_FALSE(calls(188));
}

TEST_F(ActivityGifts, ForGoldThatHeHasBought) {
  constexpr int kChest = 16004;
  const int64_t chests = getItemNum(kChest);
  showDialog("ActivityList", 189, Json(), "anniversary2");
  pass(0.5);
  EXPECT_TRUE(says("累计充值1280元宝 2600/1280"));
  take(cell("list_reward", 1)["btn_get"]);
  pass(1);
  EXPECT_EQ(getItemNum(kChest), chests + 2);               // once, though the server booked it
  EXPECT_EQ(cell("list_reward", 1)["btn_get"].text(), "未达成");
  EXPECT_FALSE(calls(189));

  DialogManager.closeAllDialog();
  showDialog("SpringFestivalList");
  pass(0.3);
  take(cell("pnl_tab", 4)["btn_select"]);
  take(cell("list_reward", 2)["btn_get"]);                 // two of them wait
  pass(1);
  EXPECT_EQ(getItemNum(kChest), chests + 3);
  EXPECT_TRUE(calls(605));
  DialogManager.closeDialogByName("when_getNewToys2");
  tap("btn_charge");
  EXPECT_FALSE(isShow("SpringFestivalList"));
  EXPECT_TRUE(isShow("VIP"));
}

}  // namespace
