// Experience: how far it brings a hero, and the pills that bring it.
#include "engine/ui/button.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/heroes/hero_level.h"
#include "game/heroes/hero_types.h"
#include "game/items/gain.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "server/player.h"
#include "tests/stage.h"

namespace {

// Tests the reckoning of experience and then the windows that spend pills on it. HeroLevel is
// checked by itself first, because the later tests use its after() to work out what a hero must
// have reached. They take the level before, use or buy pills in UseItem_hero_exp or in the hero's
// own screen, and compare the request, the pills or gold left and the new level.
constexpr int kGeneral = 2000304, kFree = 2000204, kSmall = 14009;

class PillsTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  static HeroLevel level(int hero) { return HeroLevel::of(HeroOperate::getHeroByHid(hero)); }
  // Level and experience are set together and only on the player's side, so that the server is not
  // asked.
  static void setExp(int hero, int level, int64_t exp) {
    Json row = HeroOperate::getHeroByHid(hero).row;
    row.set("h_lv", level), row.set("h_exp", exp);
    HeroOperate::replaceOneHero(row);
  }
};

TEST_F(PillsTest, ALevelEndsWhenItsNeedIsExceeded) {
  const HeroLevel start{.quality = 6, .level = 50, .exp = 800};
  const int64_t need = start.need(), next = HeroLevel{6, 51}.need();
  // 800 are held at level 50. Adding need - 800 fills the level exactly and he stays at 50; one
  // more makes it 51 with 1 left over. Under a lord of 51 the surplus is dropped once level 51 is
  // full. A hero already above his lord still fills his own level, but goes no further.
  const struct {
    int64_t more;
    int level, lord;
    int64_t exp;
  } kCases[] = {{0, 50, 99, 800},         {need - 800, 50, 99, need}, {need - 799, 51, 99, 1}, {need + next - 799, 52, 99, 1},
                {9 * need, 51, 51, next}, {1, 50, 40, 801},           {9 * need, 50, 40, need}};
  for (const auto& [more, wanted, lord, exp] : kCases) EXPECT_EQ(start.after(more, lord), (HeroLevel{6, wanted, exp})) << more << " below " << lord;
  EXPECT_EQ(start.after(need - 800, 99).percent(), 100);
  // What is left of level 50, need - 800, and the whole of level 51. Below his own level there is
  // no room at all, although after() would still add to it.
  EXPECT_EQ(start.room(51), need + next - 800);
  EXPECT_EQ(start.room(49), 0);
  EXPECT_EQ((HeroLevel{6, UserConfig::MAX_LEVEL + 1}.after(5, 300).level), UserConfig::MAX_LEVEL + 1) << "the table ends";
}

TEST_F(PillsTest, WhatIsMissingIsBoughtAfterAQuestion) {
  showDialog("UseItem_hero_exp", 14008);                   // whichever pill it was opened with, the smallest is chosen
  const int64_t held = getItemNum(kSmall), gold = getItemNum(GOLD);
  const HeroLevel before = level(kGeneral);
  // The count starts at 1 and each tap adds ten, so i runs along with it. With 120 held, twelve
  // taps give 121, one more than there are; this works out only when the stock is a multiple of
  // ten.
  for (int64_t i = 1; i <= held; i += 10) tap("btn_more10");
  EXPECT_EQ(text("lbl_count"), std::to_string(held + 1));
  EXPECT_EQ(text("lbl_gold"), "25");
  tap("btn_use");
  EXPECT_TRUE(says("需要额外花费25元宝"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("useItem"), Json::array({kSmall, held + 1, kGeneral}));
  // A small pill is worth 1000, and the bought one counts like the rest.
  EXPECT_EQ(level(kGeneral), before.after((held + 1) * 1000, Uinfo::getPlayerLv()));
  EXPECT_EQ(getItemNum(kSmall), 0);
  EXPECT_EQ(getItemNum(GOLD), gold - 25);
  EXPECT_EQ(text("lbl_count"), "1");
  tap("figure");                                           // above the window
  EXPECT_FALSE(isShow("UseItem_hero_exp"));
}

TEST_F(PillsTest, NobodyRisesAboveHisLord) {
  const int lord = Uinfo::getPlayerLv();
  setExp(kGeneral, lord, HeroLevel{6, lord}.need() - 1500);
  showDialog("UseItem_hero_exp");
  tap("btn_more10");
  // 1500 are missing and a pill brings 1000, so a second one is needed and a third would be
  // wasted: ten more are cut down to 2.
  EXPECT_EQ(text("lbl_count"), "2");
  EXPECT_TRUE(says("武将等级不得高于主公"));
  EXPECT_EQ(text("lbl_percent"), "100%");
  DialogManager.closeAllDialog();
  setExp(kGeneral, lord, HeroLevel{6, lord}.need());
  showDialog("UseItem_hero_exp");
  EXPECT_TRUE(part("btn_use").as<Button>()->grey());
  tap("btn_use");
  EXPECT_EQ(text("lbl_count"), "0");
  EXPECT_EQ(times("useItem"), 0);
  DialogManager.closeAllDialog();
  // Time for the message to fade; otherwise the next window could not be told to have said it
  // itself.
  pass(5);
  EXPECT_FALSE(says("武将等级不得高于主公"));
  // With the small pills gone, the other window is asked about buying, and a lord's limit must
  // stop that as well.
  reduceItems({{14009, getItemNum(14009)}});
  showDialog("UseItem_heroDown_exp", HeroOperate::getHeroByHid(kGeneral).row);
  EXPECT_TRUE(says("武将等级不得高于主公"));
  EXPECT_TRUE(part("btn_buy").as<Button>()->grey());
  tap("btn_buy");
  EXPECT_FALSE(says("您将花费"));

  showDialog("UseItem_hero_exp");
  EXPECT_EQ(text("lbl_count"), "0");
  asPlayer([lord](server::Player& player) { player.set("getPlayerInfo", "ulevel", lord + 1); });
  refetch(session(), {InfoType::PLAYER});
  pass(0.3);
  EXPECT_EQ(text("lbl_count"), "1");                       // at once, when he has risen
  EXPECT_FALSE(part("btn_use").as<Button>()->grey());
}

TEST_F(PillsTest, AHeldButtonUsesOneAfterTheOther) {
  showDialog("HeroDetail", HeroOperate::getHeroByHid(kFree).row, Json(), HERO_OPEN_TYPE::HERO_STORE);
  pass(0.6);
  tap("btn_pills");
  pass(0.2);
  tap(cell("pills", 3));                                   // eight of the largest
  const HeroLevel before = level(kFree);
  // While the button is held, the use is only shown on the screen, and nothing has been sent after
  // 1.1. After it is let go, one request carries all eight.
  press("btn_one");
  pass(1.1);
  EXPECT_EQ(times("useItem"), 0);
  pass(1.3);
  EXPECT_TRUE(says("道具数量不足"));
  lift();
  pass(0.5);
  EXPECT_EQ(sent("useItem"), Json::array({14008, 8, kFree}));
  // Eight pills of 60,000 make 480,000. The 999 lies far above the levels here, so the lord's
  // limit plays no part.
  EXPECT_EQ(level(kFree), before.after(8 * 60'000, 999));
  EXPECT_EQ(getItemNum(14008), 0);
  EXPECT_TRUE(says("攻击: +"));                              // his screen below has heard of it

  answer("useItem", refuse("无法使用"));                       // what was only shown is taken back
  tap(cell("pills", 1));
  tap("btn_one");
  pass(0.3);
  EXPECT_TRUE(says("无法使用"));
  EXPECT_EQ(cell("pills", 1)["cell"]["count"].text(), "x120");
}

TEST_F(PillsTest, AGuardKeepsHisSoldiersOnTheWall) {
  const int guard = HeroOperate::ids(Duty::Wall).front();
  showDialog("UseItem_hero_exp", Json(), HeroOperate::getHeroByHid(guard).row);
  tap("btn_use");
  pass(0.5);
  EXPECT_EQ(sent("useItem"), Json::array({kSmall, 1, guard}));
  const Hero now = HeroOperate::getHeroByHid(guard);
  EXPECT_GT(now.soldiers(), 0);
  // His soldiers are also kept in defend_info, and the two must agree after he has risen, or the
  // wall would count an old number.
  EXPECT_EQ(now.row["defend_info"]["blood"].whole(), now.soldiers());
}

TEST_F(PillsTest, WithoutOneItIsBoughtAndUsed) {
  showDialog("UseItem_heroDown_exp", HeroOperate::getHeroByHid(kFree).row);
  tap(cell("pills", 3));
  // Held long enough to use up the largest pills, so that buying is what remains.
  press("btn_one");
  pass(3);
  lift();
  pass(0.3);
  const int64_t gold = getItemNum(GOLD);
  const HeroLevel before = level(kFree);
  tap("btn_buy");
  EXPECT_TRUE(says("您将花费1000元宝升级" + ConfigData::getHeroName(kFree)));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 1000);
  EXPECT_EQ(level(kFree), before.after(60'000, 999));
  const auto bought = [this](const char* button) {
    tap("btn_buy");
    if (*button) tap(button), tap("btn_yes");
    pass(0.5);
    return sent("buyGoldShopSells").write();
  };
  EXPECT_EQ(bought("CheckBox_close") + bought(""), "[14008,1][14008]");    // the second time without a question
}

}  // namespace
