// What stands beside the map for everybody, against the local game.
#include "game/config/ids.h"
#include "game/items/items.h"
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
  EXPECT_TRUE(says("击败Vaskor后开启州城区域") && says("720000/1200000"));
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
  EXPECT_FALSE(says("720000/1200000"));
  tap("btn_atk");
  EXPECT_TRUE(says("主公今日已挑战，请您明日再来"));
  EXPECT_FALSE(isShow("ModAtkCfg"));
  answer("getWorldBossInfo", refuse(""));                  // the others have gone on
  push(1), pass(0.3);
  EXPECT_FALSE(says("击败后开启州城"));
}

}  // namespace
