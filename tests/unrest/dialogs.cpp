// Who unsettles the land, against the local game: bandits and their shops, the tyrant, the race against the south.
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/activity.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

class UnrestDialogs : public Stage {
 protected:
  void buy(int row, const char* button) {
    tap(cell("list_items", row)[button]);
    pass(0.3);
  }
};

TEST_F(UnrestDialogs, TokensBuyHelpAgainstTheBandits) {
  enterCity("rich");
  showDialog("ActivityBanditsInvaded");
  pass(0.3);
  EXPECT_TRUE(says("黄巾军暴乱") && says("第一阶段倒计时") && says("第二阶段暂未开启"));
  tap("btn_tokenShop");
  pass(0.3);
  EXPECT_FALSE(says("疑兵旗"));                               // it only helps in the second phase
  const int64_t gold = getItemNum(GOLD);
  buy(1, "btn_token");
  EXPECT_EQ(cell("list_items", 1)["lbl_limit"].text(), "(1/5)");
  EXPECT_TRUE(says("266") && says("防御已增加20%"));
  buy(1, "btn_buy");                                       // dearer each time
  EXPECT_EQ(getItemNum(GOLD), gold - 45);
  EXPECT_EQ(cell("list_items", 1)["lbl_gold"].text(), "60");
  const int asked = times("buyAct139ShopSells");
  buy(4, "btn_buy");
  EXPECT_TRUE(says("当前无法用元宝购买"));
  EXPECT_EQ(times("buyAct139ShopSells"), asked);
  DialogManager.closeDialogByName("ActivityBanditsShop");
  tap("btn_scoreShop");
  pass(0.3);
  buy(1, "btn_buy");
  EXPECT_TRUE(says("250"));                                // points
  buy(4, "btn_buy");
  EXPECT_TRUE(says("当前积分不足"));
  DialogManager.closeDialogByName("ActivityBanditsShop");
  answer("getAct139Info", Json::parse(R"([1, {"atker": 1, "status": [2, 4000000000]}])"));
  push(8);
  EXPECT_TRUE(says("第二阶段倒计时")) << "without being opened anew";
}

TEST_F(UnrestDialogs, BanditsMarchAgainstHisCastleInTheSecondPhase) {
  enterCity("season");
  pass(4);
  EXPECT_TRUE(says("西凉军进攻我的城池"));
  showDialog("ActivityBanditsInvaded");
  pass(0.3);
  EXPECT_TRUE(says("第一阶段已结束") && says("第二阶段倒计时"));
  const auto points = [this] {
    showDialog("ActivityBanditsShop", 1);
    pass(0.3);
    const std::string all = shownTexts();
    DialogManager.closeAllDialog();
    return all.find("您当前拥有的积分：450") != std::string::npos;
  };
  pass(301);
  DialogManager.closeAllDialog();
  showDialog("ActivityBanditsInvaded");
  pass(0.3);
  EXPECT_TRUE(points());
}

TEST_F(UnrestDialogs, TheTyrantShowsHisArmies) {
  enterCity("rich");
  const int64_t now = getSvcTime();
  const auto open = [&](const Json& news) {
    answer("getAct179Info", ok(news));
    showDialog("BossUnrestDetail");
    pass(0.3);
  };
  open(Json::map({{"step", 0}}));
  EXPECT_TRUE(says("董卓之乱活动将于"));
  const auto general = [](int hero, int quality) { return Json::map({{"h_id", hero}, {"h_qua", quality}, {"h_lv", quality}, {"h_blood_max", 9}}); };
  Json news = Json::map({{"step", 1792}, {"step_2_next_ts", now + 65}, {"step_2_next_npc", Json::array({general(2000304, 2), general(2000305, 5)})}});
  open(news);
  EXPECT_TRUE(says("下一波进攻：") && says("距离军队出发还有00:01:0"));
  EXPECT_TRUE(cell("list_city", 1)["lbl_name"].text().starts_with("Lv.5"));        // the best first
  news.set("step_2_battle", Json::array({Json::map({{"castle_id", 1241262}, {"land_lv", 30}, {"ustate", 1}, {"uname", "听雨"}})}));
  open(news);
  EXPECT_TRUE(says("以下城池受到攻击：") && says("(241,262)"));
  tap(cell("list_city", 1)["root"]);
  pass(2);
  EXPECT_FALSE(isShow("BossUnrestDetail"));
  EXPECT_NEAR(World::centre().x, 241, 1);
  open(Json::map({{"step", 7}}));
  EXPECT_TRUE(says("活动已结束"));
  EXPECT_FALSE(isShow("BossUnrestDetail"));
}

TEST_F(UnrestDialogs, StatesFightTheTyrantInTheCapital) {
  constexpr int kCapital = 1250250;
  enterCity("rich");
  passLong(1805);                                          // his vanguard has taken it
  ask(session(), Request("createAtkGroup", kCapital),
      [](const Reply& reply) { ask(session(), Request("addToGroup", reply.el(2), "2000304,2000306")); });
  pass(0.5);
  showDialog("StateBattle");
  pass(0.5);
  EXPECT_TRUE(says("董卓军前锋吕布") && says("BOSS血量"));
  DialogManager.closeAllDialog();
  pass(305);
  showDialog("BossUnrestDetail");
  pass(0.3);
  tap("btn_func");
  pass(3);
  World::choose(Spot::of(kCapital));
  pass(0.5);
  tap("btn_detail");
  pass(0.5);
  EXPECT_TRUE(says("董卓军前锋-吕布"));
  EXPECT_TRUE(text("lbl_boss_blood").ends_with("/40,000") && text("lbl_boss_blood") != "40,000/40,000");
  tap("btn_rank");
  pass(0.3);
  EXPECT_TRUE(says(Uinfo::getPlayerName()));
}

TEST_F(UnrestDialogs, PiecesOfTheMapBringRewards) {
  enterCity("season");
  showDialog("south_enemy_invade_rank", Uinfo::getActivityInfo(184));
  pass(0.3);
  EXPECT_TRUE(says("活动结束倒计时"));
  const int64_t gold = getItemNum(GOLD);
  tap("btn1");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold + 50);
  EXPECT_TRUE(part("check1"));
  tap("btn3");
  pass(0.3);
  EXPECT_TRUE(isShow("BoxRewardsTip") && says("x150"));    // not yet his
  TipManager.closeAllDialog();
  tap("btn_reward");
  pass(0.3);
  const auto claimed = [&](int tier) { return cell("list_reward", tier)["btn_get"]; };
  int own = 1;
  while (own < 4 && claimed(own).text() != "领取") ++own;
  tap(claimed(own));
  pass(0.3);
  EXPECT_EQ(claimed(own).text(), "已领取");
  EXPECT_GT(getItemNum(GOLD), gold + 50);
}

}  // namespace
