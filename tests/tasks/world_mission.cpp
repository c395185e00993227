// The goal of the world: its medal beside the map, the banner of a new one, and what it gives.
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/items/items.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

class WorldMission : public Stage {
 protected:
  void enter(const char* account) {
    logIn(account);
    enterCity();
    DialogManager.closeAllDialog();
  }
  void lookAtTheMap() {
    GameUI::switchUI("MapModNext");
    pass(1);
  }
  void become(int step, int64_t done, int64_t need, int finished = 0, int type = 34) {     // as the server tells
    const Json row = Json::map({{"step", step}, {"gtype", 10}, {"type", type}, {"finished", finished}, {"doValue", done}, {"needValue", need}});
    push(2, Json::array({Json::array({row})}).write());
    pass(0.7);
  }
  std::string medal() const { return part("pnl_worldmission").shown() ? text("desc_worldmission") : ""; }
};

TEST_F(WorldMission, ItsMedalTellsHowNearItIs) {
  enter("beginner");
  lookAtTheMap();
  const struct {
    int64_t done, need;
    int finished, type;
    const char* text;
  } kCases[] = {{3, 10, 0, 34, "当前进度\n(3/10)"},
                {12, 10, 0, 34, "当前进度\n(10/10)"},
                {1, 1, 1, 34, "当前进度\n(已完成)"},
                {0, 0, 0, 34, "击败6级流寇"},
                {0, 1, 0, 100070, ""}};
  for (const auto& [done, need, finished, type, expected] : kCases) {
    become(100000, done, need, finished, type);
    EXPECT_EQ(medal(), expected);
  }
}

TEST_F(WorldMission, ANewOneWaitsUntilHeLooksAtTheMap) {
  enter("beginner");
  become(100005, 0, 1, 0, 35);
  EXPECT_FALSE(isShow("world_mission_new"));
  lookAtTheMap();
  EXPECT_TRUE(says("新的世界目标"));
  tap("root");
  pass(1);
  EXPECT_TRUE(isShow("world_mission_new")) << "its medal flies";
  pass(1);
  EXPECT_FALSE(isShow("world_mission_new"));
  showDialog("ModTask");
  become(100010, 0, 1, 0, 35);
  EXPECT_FALSE(isShow("world_mission_new"));
  DialogManager.closeDialogByName("ModTask");
  pass(0.7);
  EXPECT_TRUE(isShow("world_mission_new"));
}

TEST_F(WorldMission, WhoseStateWasFirstHasItsRewardTwice) {
  enter("rich");
  lookAtTheMap();
  const int64_t chests = getItemNum(16004), prestige = getItemNum(PRESTIGE);
  tap("btn_worldmission");
  pass(0.3);
  EXPECT_TRUE(says("您的国家首先完成任务，您可获得双倍奖励！"));
  tap("btn_get");
  pass(0.5);
  EXPECT_EQ(getItemNum(16004), chests + 10);
  EXPECT_EQ(getItemNum(PRESTIGE), prestige + 6000);
  EXPECT_FALSE(isShow("world_mission_detail"));
  EXPECT_TRUE(isShow("world_mission_new"));
}

TEST_F(WorldMission, SomeLieWhereHisCastleHasToGoFirst) {
  enter("beginner");
  lookAtTheMap();
  const int before = Spot::of(Uinfo::getCastleId()).area();
  const auto go = [this] {
    showDialog("world_mission_detail", Json::map({{"step", 100025}, {"gtype", 10}, {"type", 35}, {"needValue", 1}}));
    const std::string caption = text("btn_go");
    tap("btn_go");
    pass(0.5);
    return caption;
  };
  const int64_t orders = getItemNum(11000);
  ASSERT_GT(orders, 0);
  EXPECT_EQ(go(), "传送到州城");
  tap("btn_yes");
  pass(2);
  EXPECT_EQ(getItemNum(11000), orders - 1);
  EXPECT_NE(Spot::of(Uinfo::getCastleId()).area(), before);
  EXPECT_EQ(go(), "前往");
  EXPECT_EQ(times("gotoMiddleCircle"), 1);
}

}  // namespace
