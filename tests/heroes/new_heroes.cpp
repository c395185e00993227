// Heroes who join the player: their window, and the board and the results of the draws that bring them.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/heroes/prize_board.h"
#include "game/items/gain.h"
#include "game/player/hero_operate.h"
#include "tests/stage.h"

namespace {

// Checks how new heroes are announced and how the light of the prize board runs. Rewards go in
// through addItems, and GetNewHero then shows them one after another; next() moves on by the main
// button, or by the background when that button is hidden. The last test needs no window and
// checks the plan of steps alone.
class NewHeroes : public Stage {
 protected:
  static Json record(int hero) { return Json::map({{"h_id", hero}, {"h_lv", 1}, {"h_qua", 3}, {"h_military", 1}}); }
  void next() {
    part("btn_main").shown() ? tap("btn_main") : tap("pnl_back");
    pass(0.3);
  }
};

TEST_F(NewHeroes, EachHasHisWindowInTurn) {
  constexpr int kFirst = 2000010, kSecond = 2000011, kKnown = 2000201;
  logIn("beginner");
  enterCity();
  // A hero whom the player already has comes as orders that carry his number in hid, and still
  // gets a turn in the window.
  const auto orders = Json::map({{"itemid", 11017}, {"count", 3}, {"hid", kKnown}});
  addItems(getRewardTable(Json::array(
      {Json::map({{"itemid", HERO_CARD}, {"count", record(kFirst)}}), Json::map({{"itemid", HERO_CARD}, {"count", record(kSecond)}}), orders})));
  pass(0.3);
  answer("doEnableHeroBattle", refuse("武将忙碌"));
  EXPECT_EQ(text("btn_main"), "上阵");                       // the third of his three places is free
  tap("pnl_back");
  next();
  EXPECT_TRUE(says("武将忙碌"));
  hostOf(Host::Info).closeAllDialog();
  EXPECT_EQ(text("btn_main"), "朕知道了");                     // there is always a way on
  next();

  EXPECT_TRUE(says(ConfigData::getHeroName(kSecond)));
  answer("doEnableHeroBattle", ok());
  next();
  // The refusal left the free place open, so the second hero can take what the first did not.
  EXPECT_EQ(HeroOperate::getHeroByHid(kSecond).duty(), Duty::Army);

  EXPECT_TRUE(says("已拥有此英雄，自动转化为将令*3"));
  next();
  EXPECT_FALSE(isShow("GetNewHero"));
}

TEST_F(NewHeroes, WhoComesMeanwhileWaits) {
  enterCity();
  // Two separate rewards, the second arriving before the first window is closed. It must neither
  // replace that window nor be lost.
  for (const int hero : {2000010, 2000011}) addItems(getRewardTable(Json::array({Json::map({{"itemid", HERO_CARD}, {"count", record(hero)}})})));
  pass(0.3);
  for (const int hero : {2000010, 2000011}) {
    EXPECT_TRUE(says(ConfigData::getHeroName(hero)));
    DialogManager.closeDialogByName("GetNewHero");
    pass(0.3);
  }
  EXPECT_FALSE(isShow("GetNewHero"));
}

TEST_F(NewHeroes, TheFullArmyIsLookedAtInTheHall) {
  enterCity();
  showDialog("GetNewHero", 2000201);
  next();
  EXPECT_EQ(opened(), "HeroStore ");
}

TEST(PrizeBoard, TheLightStopsOnThePrize) {
  for (const int cell : {1, 16, 25}) {
    const std::vector<LightStep> plan = lightPlan(cell);
    // Cell 1 gives 50 steps and cell 25 gives 74: one more step for each cell further on.
    ASSERT_EQ(std::ssize(plan), 49 + cell);
    EXPECT_EQ(plan.back().cell, cell);
    for (size_t step = 1; step < plan.size(); ++step) {
      EXPECT_EQ(plan[step].cell, plan[step - 1].cell % kPrizes + 1);
      EXPECT_GE(plan[step].updates, plan[step - 1].updates);
    }
    // As the steps never get faster, these two lines fix where the slowing begins: at the 41st
    // step.
    EXPECT_EQ(plan[39].updates, 1);
    EXPECT_EQ(plan[40].updates, 2);
  }
}

}  // namespace
