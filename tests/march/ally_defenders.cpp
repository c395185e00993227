// Heroes who help to defend: friends in his castle, his own in theirs.
#include "game/core/server_time.h"
#include "game/heroes/marches.h"
#include "game/player/hero_operate.h"
#include "tests/stage.h"

namespace {

// Checks the two dialogs about heroes who stand in somebody else's castle: guests in the player's
// own, and his heroes at a friend's. The constructor enters the city before each test, which then
// opens a dialog by name and reads its totals as text. A tap on btn_leave raises a question, and
// agree waits for it, says yes and lets the answer settle.
class AllyDefenders : public Stage {
 protected:
  AllyDefenders() { enterCity(); }
  void agree() {
    pass(0.2);
    tap("btn_yes");
    pass(0.5);
  }
};

TEST_F(AllyDefenders, GoHomeWhenHeSaysSo) {
  showDialog("ShowMyCityAllyDef");
  pass(0.2);
  EXPECT_TRUE(says("驻防武将 2/4   兵力 9,900"));
  tap(cell("list", 1)["btn_leave"]);
  agree();
  // The one who leaves takes his soldiers out of the sum: 9,900 less 5,200 is 4,700.
  EXPECT_TRUE(says("驻防武将 1/4   兵力 4,700"));
  EXPECT_EQ(cell("list", 1)["player"].text(), "Lv.112 南山樵夫");
}

TEST_F(AllyDefenders, AreNotCountedBeforeTheyAreKnown) {
  answer("getCastleHelpDefendHeroInfo", refuse("稍后再试"));
  for (const char* list : {"ShowMyCityAllyDef", "ShowCityAllyDef"}) {
    showDialog(list, Json::parse(R"({"land_type": 10001, "land_lv": 26, "state": 1, "castle_id": 1241262})"));
    pass(0.2);
    EXPECT_TRUE(says("驻防武将 -/-   兵力 -")) << list;
    hostOf(Host::Info).closeAllDialog();
    DialogManager.closeAllDialog();
  }
}

TEST_F(AllyDefenders, HisOwnHelpAFriendUntilHeCallsThemBack) {
  const Json castle = Json::parse(R"({"land_type": 10001, "land_lv": 26, "state": 1, "pos_x": 241, "pos_y": 262, "castle_id": 1241262})");
  showDialog("ShowCityAllyDef", castle);
  pass(0.2);
  tap("btn_help");
  pass(0.5);
  EXPECT_TRUE(says("驻防武将 0/5"));
  const size_t before = marches().size();
  tap("btn_cfm");
  pass(0.5);
  EXPECT_FALSE(isShow("ModAtkCfg") || isShow("ShowCityAllyDef"));
  ASSERT_GT(marches().size(), before);
  const auto helps = [](const March& march) { return march.kind == MarchKind::Help; };
  // until is a moment of the server's clock, so the present time is taken off, with 2 seconds to
  // spare for the arrival.
  pass(static_cast<double>(std::ranges::find_if(marches(), helps)->until - getSvcTime()) + 2);
  showDialog("ShowCityAllyDef", castle);
  pass(0.2);
  EXPECT_TRUE(says("驻防武将 2/5"));
  tap(cell("list", 1)["btn_leave"]);
  agree();
  // Standing guards have a kind of their own, so a march of kind Help is somebody on the road
  // again.
  EXPECT_TRUE(std::ranges::any_of(marches(), helps));
}

}  // namespace
