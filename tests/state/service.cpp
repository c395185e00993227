// What the state gives for what its members do: tasks, honour and blessing.
#include "engine/time.h"
#include "engine/ui/loading_bar.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/shell/game_ui.h"
#include "game/state/state_info.h"
#include "server/clock.h"
#include "server/mail.h"
#include "server/states.h"
#include "tests/stage.h"

namespace {

const server::Later evening{"testEvening", [](server::Player& player, const Json&) {
                              for (int time = 0; time < 10; ++time)
                                for (const auto service : {server::Service::StateWar, server::Service::Building}) serve(player, service);
                            }};

struct StateServiceTest : Stage {
  void open(const char* dialog) {
    showDialog(dialog);
    pass(0.4);
  }
};

TEST_F(StateServiceTest, RewardsTheTasksOfTheDay) {
  enterCity();
  open("StateTask");
  EXPECT_TRUE(says("采集资源(20/20)"));
  EXPECT_FALSE(part("ImgTaskSeason"));
  const Widget first = part("PnlRewardItem1"), second = part("PnlRewardItem2");
  EXPECT_EQ(first["btn_get"].text(), "领取");
  EXPECT_EQ(second["btn_get"].text(), "前往");
  tap(first["btn_get"]);
  pass(0.4);
  EXPECT_EQ(sent("getStateTaskReward"), Json::array({3}));
  EXPECT_TRUE(part("PnlRewardItem3")["img_get"].shown());  // what was claimed stands last
  pass(6);                                                 // until he has seen what he gained
  tap(part("PnlRewardItem1")["btn_get"]);
  pass(0.4);
  EXPECT_FALSE(isShow("StateTask"));
  pass(1);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  EXPECT_TRUE(hostOf(Host::Main).isShow("MapModNext"));
}

TEST_F(StateServiceTest, SendsWhatHeHasNotClaimedThatDay) {
  enterCity();                                             // he has gathered often enough
  const auto letters = [this] {
    std::vector<std::string> gifts;
    asPlayer([&gifts](server::Player& player) {
      for (const Json& mail : server::mailsOf(player))
        if (mail["title"].text() == "国家任务") gifts.push_back(mail["content2"].text());
    });
    return gifts;
  };
  const auto passNight = [this] {
    Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime() + 5));
    pass(1);
    StateInfo::requestTaskInfo();
    pass(1);
  };
  EXPECT_TRUE(letters().empty());
  passNight();
  ASSERT_EQ(letters().size(), 1u);
  EXPECT_FALSE(letters().front().empty());
  passNight();
  EXPECT_EQ(letters().size(), 1u);

  asPlayer([](server::Player& player) { evening.at(player, Time::nextMidnight(player.now()) - 60); });
  passNight();
  EXPECT_EQ(letters().size(), 2u) << "he may have gone before it is fought";
}

TEST_F(StateServiceTest, FillsTheBarOfTheSeasonFromMarkToMark) {
  logIn("season");
  enterCity();
  EXPECT_EQ(std::ranges::count_if(StateInfo::getTaskByStatus(Claim::Open), &StateTask::isDaily), 1);   // the next step, of those that are left
  const std::pair<int, double> kCases[] = {{0, 0}, {5, 20}, {10, 30}, {30, 60}, {500, 100}};   // the targets are 5, 15, 30, 60 and 100
  for (const auto& [count, percent] : kCases) {
    answer("getStateTaskInfo", [count](const Json&) {
      Json tasks = Json::array(), progress = Json::array();
      for (int task = 11; task <= 15; ++task) {
        tasks.add(Json::map({{"taskid", task}, {"type", 10000 + task}, {"is_score", 1}}));
        progress.add(Json::map({{"taskid", task}, {"count", count}, {"get_reward", 0}}));
      }
      return Json::array({1, tasks, progress, Json::map({{"0", 0}}), 0});
    });
    StateInfo::requestTaskInfo();
    open("StateTask");
    EXPECT_DOUBLE_EQ(part("ProgressBar").as<LoadingBar>()->percent(), percent) << count;
    EXPECT_FALSE(part("PnlTaskBase"));
    DialogManager.closeDialogByName("StateTask");
  }
}

TEST_F(StateServiceTest, HonoursWhatTheStateHasDoneToday) {
  enterCity();
  open("StateHonour");
  EXPECT_TRUE(says("已拥有选票数:12"));
  EXPECT_TRUE(says("选票x20"));
  EXPECT_TRUE(StateInfo::showHonourRedPoint());
  const int64_t silver = getItemNum(SILVER);
  tap(cell("page_view", 1)["btn_icon"]);
  pass(0.4);
  EXPECT_EQ(getItemNum(SILVER), silver + 50000);
  EXPECT_FALSE(StateInfo::showHonourRedPoint());
  tap(cell("page_view", 1)["btn_icon"]);                   // it only tells what was in it now
  pass(0.4);
  EXPECT_EQ(times("getStateDayReward"), 1);
}

TEST_F(StateServiceTest, SendsThePacksOfItsHonourThatNobodyHasTaken) {
  logIn("season");
  enterCity();
  open("StateHonour");                                     // two are ready, and he takes the first
  tap(cell("page_view", 1)["btn_icon"]);
  pass(0.4);
  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime() + 5));
  pass(1);
  std::string gifts;
  asPlayer([&gifts](server::Player& player) {
    for (const Json& mail : server::mailsOf(player))
      if (mail["title"].text() == "国家荣誉") gifts += mail["content2"].text();
  });
  EXPECT_TRUE(gifts.find("16003|1") != std::string::npos && gifts.find("16002") == std::string::npos) << gifts;
}

TEST_F(StateServiceTest, BlessesItsHeroesOnceADay) {
  enterCity();
  const auto sum = [] {
    int64_t all = 0;
    for (const int id : HeroOperate::ids(Duty::Army))
      for (const char* value : {"h_atk", "h_def", "h_blood_max", "h_storm"}) all += HeroOperate::getHeroByHid(id).row[value].whole();
    return all;
  };
  const int64_t before = sum();
  open("StatePray");
  EXPECT_FALSE(says("攻击+"));
  tap("btn_pray");
  pass(0.5);
  EXPECT_TRUE(says("攻击+"));
  EXPECT_EQ(text("btn_pray"), "今日已祈福");
  EXPECT_GT(sum(), before);
  tap("btn_close");
  open("StatePray");
  EXPECT_EQ(text("btn_pray"), "今日已祈福");
  EXPECT_EQ(times("addStateBless"), 1);
}

}  // namespace
