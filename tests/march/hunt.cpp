// Soldiers who hunt bandits by themselves.
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/soldier_operate.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

// Follows the dialog AutoBattleWild, where soldiers fight bandits round after round without the
// player. The constructor goes to the map and opens the dialog with the button there, so each test
// begins with it open and with what the server first told. Tests that need other answers set them
// afterwards and must open the dialog again or press something that asks. The long waits let whole
// rounds of about five minutes go by.
class Hunt : public Stage {
 protected:
  Hunt() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.5);
    tap(part("btn_auto_atk")["btn"]);
    pass(0.5);
  }
};

TEST_F(Hunt, GoesOnWhileNobodyLooks) {
  EXPECT_EQ(text("BtnClaim"), "收取物资");
  const int64_t silver = getItemNum(SILVER);
  tap("BtnClaim");
  pass(0.5);
  EXPECT_EQ(getItemNum(SILVER), silver + 96000);
  tap("BtnClaim");
  pass(0.5);
  // The first tap took the loot, the second started the hunt. Just the beginning of the time is
  // compared, as its seconds are running.
  EXPECT_TRUE(says("停止剿寇") && says("04:5"));
  tap("btn_close");
  pass(2);
  EXPECT_EQ(part("btn_auto_atk")["lbl_name"].text(), "剿寇中");
  EXPECT_FALSE(part("btn_auto_atk")["red_point"].shown());
  // Two rounds of 300 seconds and 5 seconds to spare.
  passLong(605);
  EXPECT_TRUE(part("btn_auto_atk")["red_point"].shown());          // it has told by itself
  tap(part("btn_auto_atk")["btn"]);
  pass(0.5);
  EXPECT_EQ(text("TxtNum"), "88");
}

TEST_F(Hunt, TakesTheLevelAndTheSoldiersThatHeChooses) {
  EXPECT_EQ(text("TxtLv"), "LV.12/30");
  tap("btn_inc");
  pass(0.3);
  EXPECT_EQ(sent("setAutoBattleWildLv"), Json::array({13}));
  drag("slider", {1000, 0});
  pass(0.3);
  EXPECT_EQ(text("TxtLv"), "LV.30/30");
  const int asked = times("setAutoBattleWildLv");
  tap("btn_inc");
  pass(0.3);
  // At the highest level the button has nothing to change and must not send a request.
  EXPECT_EQ(times("setAutoBattleWildLv"), asked);
  const int64_t before = SoldierOperate::getSoldierNum(1);
  tap(part("PnlItem1")["BtnAddSoldier"]);
  pass(0.5);
  EXPECT_EQ(part("PnlItem1")["TxtSoldierProNum"].text(), "30000/30000");
  // The group is filled up to 30000 and 18000 leave the store, so 12000 were there before.
  EXPECT_EQ(SoldierOperate::getSoldierNum(1), before - 18000);
  tap(part("PnlItem1")["BtnAddSoldier"]);
  EXPECT_TRUE(says("当前兵力已满"));
}

TEST_F(Hunt, StopsWithoutSoldiersAndGoesOnWithNewOnes) {
  // Any change of level now leaves three archers, and the usual command gives the reply, so the
  // dialog learns of it as it would of a real loss.
  server.answer("setAutoBattleWildLv", [](server::Player& player, const Json&) {
    player.set("getAutoBattleWild", "archer_num", 3);
    return (*server::Command::find("getAutoBattleWild"))(player, {});
  });
  tap("btn_inc");
  pass(0.3);
  tap("BtnClaim");                                         // the loot so far
  pass(0.5);
  tap("BtnClaim");
  pass(0.5);
  EXPECT_TRUE(says("停止剿寇"));
  // One round and a little more: with so few archers the hunt must have ended by itself.
  passLong(320);
  EXPECT_FALSE(says("停止剿寇"));
  tap(part("PnlItem2")["BtnAddSoldier"]);
  pass(0.5);
  EXPECT_TRUE(says("停止剿寇"));
}

TEST_F(Hunt, StaysWithinTheLevelsThatAreOpen) {
  answer("getAutoBattleWild", ok(Json::map({{"auto_lv", 12}, {"maxLv", 10}})));
  // The dialog from the constructor still has the former answer; opening it anew fetches this one,
  // whose level 12 is cut to the 10 that are open.
  showDialog("AutoBattleWild");
  pass(0.3);
  EXPECT_EQ(text("TxtLv"), "LV.10/10");
}

TEST_F(Hunt, GivesUpOnAServerWhoseTimeHasPassed) {
  // The next report is due 5 seconds ago in every answer, so asking again never brings a later
  // time. The dialog has to give up rather than ask without end.
  answer("getAutoBattleWild", ok(Json::map({{"open", 1}, {"update_ts", getSvcTime() - 5}, {"maxLv", 1}})));
  answer("setAutoBattleWildOpen", ok(Json::map({{"open", 1}, {"update_ts", getSvcTime() - 5}, {"maxLv", 1}})));
  tap("btn_close");
  pass(0.3);
  tap(part("btn_auto_atk")["btn"]);
  passLong(600);
  EXPECT_TRUE(says("数据错误，请稍后再试"));
  EXPECT_FALSE(isShow("AutoBattleWild"));
  const int asked = times("getAutoBattleWild");
  // Closed for good: two more minutes bring no further request.
  pass(120);
  EXPECT_EQ(times("getAutoBattleWild"), asked);
}

}  // namespace
