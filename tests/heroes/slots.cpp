// What a hero wears, place by place, and what he is given.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/hero_strip.h"
#include "game/heroes/hero_types.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "tests/stage.h"

namespace {

// Walks through the places of a hero's equipment and through what else his screen offers, such as
// gifts. Most tests open HeroDetail by show(), tap a slot, choose in hero_equip_mng, and then ask
// wornBy() and the hero's record whether the change has arrived. The last one takes all heroes
// away by a push and looks at what is fetched again.
constexpr int kGeneral = 2000304, kOfState = 1000201;

class SlotsTest : public Stage {
 protected:
  void show(int hero, int mode = HERO_OPEN_TYPE::HERO_PANEL) {
    showDialog("HeroDetail", HeroOperate::getHeroByHid(hero).row, Json(), mode);
    pass(0.6);
  }
  static int64_t attack(int hero) { return HeroOperate::getHeroByHid(hero).row["h_atk"].whole(); }
};

TEST_F(SlotsTest, APieceIsTakenOffAndTheBestOnePutOn) {
  enterCity();
  show(kGeneral);
  const Gear first = wornBy(kGeneral, 1);
  // Both are read while the weapon is still worn: taking it off must add one entry to the bag and
  // cost exactly the attack of that piece.
  const int64_t before = attack(kGeneral), used = Uinfo::getInfoFromLocal(InfoType::BAG).size();
  tap("slot_1");
  tap("btn_off");
  pass(0.5);
  EXPECT_FALSE(isShow("hero_equip_mng"));
  EXPECT_FALSE(wornBy(kGeneral, 1));
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::BAG).size(), used + 1);
  EXPECT_EQ(attack(kGeneral), before - first.row["e_atk"].whole());
  EXPECT_TRUE(says("攻击: -"));
  EXPECT_TRUE(part("slot_1")["better"].shown());

  tap("slot_1");
  EXPECT_TRUE(says("装备武器可以大幅增加武将攻击"));
  EXPECT_FALSE(part("btn_off"));
  // The name has to be read before the tap, since putting the piece on takes it out of this list.
  const std::string best = cell("list", 1)["lbl_name"].text();
  tap(cell("list", 1)["btn_wear"]);
  pass(0.5);
  EXPECT_EQ(wornBy(kGeneral, 1).name(), best);
  EXPECT_TRUE(says("攻击: +"));

  answer("putOffEquip", refuse("装备已锁定"));
  tap("slot_1");
  tap("btn_off");
  pass(0.3);
  EXPECT_TRUE(says("装备已锁定"));
  EXPECT_TRUE(isShow("hero_equip_mng"));
  // A refusal leaves everything as it was: the window stays open for another try, and the piece
  // stays on him.
  EXPECT_EQ(wornBy(kGeneral, 1).name(), best);
}

TEST_F(SlotsTest, TreasuresWaitForASeason) {
  enterCity();
  show(kGeneral);
  tap("slot_8");
  EXPECT_TRUE(says("进入赛季后开放宝物"));
  EXPECT_FALSE(isShow("hero_equip_mng"));
}

TEST_F(SlotsTest, ATreasureFitsBothItsPlaces) {
  logIn("season");
  enterCity();
  showDialog("hero_equip_mng", 7, Json(), HeroOperate::getHeroByHid(2000306).row);
  EXPECT_EQ(cell("list", 1)["lbl_season"].text(), "兵力+280(未激活)") << "he leads foot soldiers";
  DialogManager.closeAllDialog();
  show(HeroOperate::ids(Duty::Army)[0]);
  // Slots 7 and 8 take the same kind of piece, so the request must name the slot, as its third
  // value, to tell them apart.
  for (const int slot : {7, 8}) {
    tap(fmt::format("slot_{}", slot));
    ASSERT_TRUE(isShow("hero_equip_mng"));
    tap(cell("list", 1)["btn_wear"]);
    pass(0.5);
    EXPECT_EQ(sent("putOnSeasonTalisman").el(3).whole(), slot);
    EXPECT_TRUE(wornBy(HeroOperate::ids(Duty::Army)[0], slot).treasure());
  }
}

TEST_F(SlotsTest, AGiftMakesAGeneralOfTheStatesMoreLoyal) {
  enterCity();
  show(kOfState);
  const int64_t gold = getItemNum(GOLD);
  // Two gifts of 50 gold bring him to 96 and then to 100, which makes the 100 gold below. At 100
  // there is nothing left to raise, and the button is gone.
  for (const int64_t loyalty : {96, 100}) {
    tap("btn_gift");
    pass(0.2);
    EXPECT_TRUE(says("赠送名将 元宝x50"));
    tap("btn_yes");
    pass(0.3);
    EXPECT_TRUE(says(fmt::format("忠诚度提高至{}", loyalty)));
    EXPECT_EQ(HeroOperate::getHeroByHid(kOfState).row["loyalty"].whole(), loyalty);
  }
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  EXPECT_FALSE(part("btn_gift"));
}

TEST_F(SlotsTest, AGeneralLeavesFromWhereverHeServes) {
  enterCity();                                             // nor has the player been on the map
  // Entering the city may have asked for these already, so only a rise over these counts proves
  // that the push did it.
  const int gear = times("getUserEquip"), jewels = times("getAllHeroStar"), ladies = times("getFemaleHeroInfos");
  // The empty list must be ready before the push, which makes the player fetch his heroes again.
  answer("getHeros", ok(Json::array()));
  push(24);
  pass(0.3);
  EXPECT_TRUE(allHeroes().empty());
  EXPECT_TRUE(times("getUserEquip") > gear && times("getAllHeroStar") > jewels && times("getFemaleHeroInfos") > ladies) << "what he had is free";
}

}  // namespace
