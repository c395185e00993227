// What stands beside the map for everybody, against the local game.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "server/game_time.h"
#include "server/today.h"
#include "tests/world/map_stage.h"

namespace {

class WorldEvents : public MapStage {};

TEST_F(WorldEvents, TheBossIsStruckOnceADay) {
  logIn("rich");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.5);
  EXPECT_TRUE(says("击败后开启州城"));
  showDialog("world_boss_detail");
  pass(0.3);
  EXPECT_TRUE(says("击败Vaskor后开启州城区域") && says("720,000/1,200,000"));
  const int64_t silver = getItemNum(SILVER);
  tap("btn_atk"), pass(0.3);
  tap("btn_cfm"), pass(0.5);
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
  tap("btn_go"), tap("btn_quick"), pass(0.3);
  tap("BattleAfter"), pass(0.3);
  EXPECT_GT(getItemNum(SILVER), silver);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  showDialog("world_boss_detail");
  pass(0.3);
  EXPECT_FALSE(says("720,000/1,200,000"));
  tap("btn_atk");
  EXPECT_TRUE(says("主公今日已挑战，请您明日再来"));
  EXPECT_FALSE(isShow("ModAtkCfg"));
  answer("getWorldBossInfo", refuse(""));                  // the others have gone on
  push(1), pass(0.3);
  EXPECT_FALSE(says("击败后开启州城"));
}

TEST_F(WorldEvents, TheSpecialHarvestIsFollowedThroughItsSteps) {
  const auto tell = [this](int status, int64_t next) { answer("getAct145Info", ok(Json::map({{"status", status}, {"next_ts", next}}))); };
  const Json harvest = Json::map({{"aid", 145}, {"startts", 1}, {"endts", 4000000000}});
  answer("getAllActivity", ok(Json::array()));
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(2);
  EXPECT_EQ(times("getAct145Info"), 0);

  answer("getAllActivity", ok(Json::array({harvest})));
  tell(0, 0);
  push(8), pass(0.5);
  EXPECT_TRUE(says("活动即将开始"));
  const int64_t now = getSvcTime();
  tell(1, now + 20);
  pass(10);
  EXPECT_TRUE(says("倒计时00:00:"));
  tell(2, now + 40);
  pass(15);
  EXPECT_FALSE(says("活动进行中"));                             // it waits to be told
  push(59), pass(0.5);
  EXPECT_TRUE(says("活动进行中"));
  tell(-1, 0);
  push(59), pass(0.5);
  EXPECT_FALSE(says("活动进行中"));
  EXPECT_LE(times("getAct145Info"), 8);                    // no question each second
  tell(2, now + 4000);
  push(59), pass(0.5);
  EXPECT_TRUE(says("活动进行中"));
}

TEST_F(WorldEvents, TheSpecialHarvestComesAndGoes) {
  const int64_t now = server::gameTime();
  Time::advance(static_cast<double>(server::nextHour(now, 19) + 1500 - now));
  logIn("season");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(1);
  EXPECT_TRUE(says("倒计时00:04:"));
  passLong(310);
  EXPECT_TRUE(says("活动进行中"));
  passLong(1800);
  EXPECT_FALSE(says("活动进行中"));
}

}  // namespace
