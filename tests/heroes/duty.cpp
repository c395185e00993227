// Heroes change their duty, against the local game: whom they replace, and whose gear they take.
#include "game/heroes/duty.h"

#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "tests/stage.h"

namespace {

class HeroDuty : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void send(int hero, Duty to) {
    assign(session(), hero, to, [this] { ++served; });
    pass(0.3);
  }
  static Duty dutyOf(int hero) { return HeroOperate::getHeroByHid(hero).duty(); }
  static std::vector<int64_t> gearOf(int hero) {
    std::vector<int64_t> all;
    const Json worn = Uinfo::getInfoFromLocal(InfoType::EQUIP, hero);
    for (const Json& piece : worn) all.push_back(piece["ue_id"].whole());
    std::ranges::sort(all);
    return all;
  }
  int served = 0;
};

TEST_F(HeroDuty, AFullArmyExchangesAHeroAndHisGear) {
  constexpr int kLeaves = 2000304, kComes = 2000201;
  const std::vector<int64_t> gear = gearOf(kLeaves), other = gearOf(kComes);
  ASSERT_NE(gear, other);
  send(kComes, Duty::Army);
  ASSERT_TRUE(isShow("HeroReplaceSelect"));
  EXPECT_TRUE(says("武将数量已满"));
  const std::vector<int> army = HeroOperate::ids(Duty::Army);
  for (size_t place = 0; place < army.size(); ++place)     // the weakest of those who don't march
    EXPECT_EQ(cell("heroes", static_cast<int>(place) + 1)["chosen"].shown(), army[place] == 2000306);
  tap(cell("heroes", static_cast<int>(std::ranges::find(army, kLeaves) - army.begin()) + 1));
  tap("btn_replace");
  pass(0.3);
  EXPECT_TRUE(part("CheckBox_close").ticked());
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("doEnableHeroBattle"), Json::array({kComes, kLeaves, 1}));
  EXPECT_EQ(served, 1);
  EXPECT_FALSE(isShow("HeroReplaceSelect"));
  EXPECT_EQ(dutyOf(kComes), Duty::Army);
  EXPECT_EQ(dutyOf(kLeaves), Duty::Free);
  EXPECT_EQ(gearOf(kComes), gear);
  EXPECT_EQ(gearOf(kLeaves), other);
}

TEST_F(HeroDuty, WhoTakesNoGearAlongStillHasNewNumbers) {
  constexpr int kComes = 2000201, kAttack = 10036;
  Json record = HeroOperate::getHeroByHid(kComes).row;
  record.set("h_atk", kAttack);
  answer("doEnableHeroBattle", ok(kComes, 0, Json(), record));
  send(kComes, Duty::Army);
  tap("btn_replace");
  pass(0.3);
  tap("CheckBox_close");
  tap("btn_yes");
  pass(0.1);
  EXPECT_EQ(sent("doEnableHeroBattle").el(3), Json(0));
  EXPECT_EQ(HeroOperate::getHeroByHid(kComes).attack(), kAttack);
}

TEST_F(HeroDuty, WhoServesElsewhereIsAskedFor) {
  constexpr int kGuard = 2000308, kFree = 2000202;
  send(kGuard, Duty::Army);
  EXPECT_TRUE(says("该武将是御林卫武将，是否上阵为主将"));
  tap("btn_no");
  pass(0.3);
  EXPECT_FALSE(isShow("HeroReplaceSelect"));

  send(kFree, Duty::Wall);                                 // has room
  EXPECT_EQ(sent("doEnableHeroDefend"), Json::array({kFree, 0, 0}));
  EXPECT_EQ(dutyOf(kFree), Duty::Wall);
  EXPECT_TRUE(HeroOperate::getHeroByHid(kFree).row["defend_info"]);
  relieve(session(), kFree);
  pass(0.3);
  EXPECT_EQ(dutyOf(kFree), Duty::Free);

  answer("doEnableHeroRes", refuse("武将数量已满"));
  send(kFree, Duty::Resource);
  EXPECT_TRUE(says("武将数量已满"));
  EXPECT_EQ(dutyOf(kFree), Duty::Free);
  EXPECT_EQ(served, 1);
}

}  // namespace
