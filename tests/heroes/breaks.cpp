// The breakthroughs of a hero: to the next quality, and beyond the best one.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/mighty_gear.h"
#include "game/items/items.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "tests/stage.h"

namespace {

constexpr int kGreen = 2000015, kRed = 2000201, kPurple = 2000306, kOrders = 11017;

class BreaksTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  static Json record(int hero) { return HeroOperate::getHeroByHid(hero).row; }
};

TEST_F(BreaksTest, TheChanceGrowsWithTheValue) {
  const std::pair<int, const char*> kCases[] = {{300, "极低概率"}, {306, "较低概率"}, {600, "较低概率"}, {606, "中等概率"}};
  for (const auto& [value, chance] : kCases) {
    answer("getHeroBreakupInfo", ok(Json::map({{"value", value}})));
    showDialog("HeroBreak", record(kRed));
    pass(0.2);
    EXPECT_EQ(text("lbl_value"), fmt::format("{}/1000", value));
    EXPECT_TRUE(says(chance)) << value;
    tap("btn_close");
    EXPECT_TRUE(says("突破值每日24点清零"));
    tap("btn_yes");
    pass(0.2);
    EXPECT_FALSE(isShow("HeroBreak"));
  }
}

TEST_F(BreaksTest, AttemptsBringHimToTheNextQuality) {
  showDialog("HeroDetail", record(kGreen), Json(), HERO_OPEN_TYPE::HERO_STORE);
  pass(0.6);
  const int64_t attack = record(kGreen)["h_atk"].whole(), orders = getItemNum(kOrders);
  tap("btn_break");
  pass(0.2);
  int attempts = 0;
  for (; isShow("HeroBreak") && attempts < 20; ++attempts) {
    tap("btn_break");
    pass(0.2);
  }
  EXPECT_LE(attempts, 15);                                 // perhaps with luck
  EXPECT_EQ(record(kGreen)["h_qua"].whole(), 4);
  EXPECT_EQ(getItemNum(kOrders), orders - 10 * attempts);
  EXPECT_GT(record(kGreen)["h_atk"].whole(), attack);
  EXPECT_TRUE(says("突破成功"));
  EXPECT_TRUE(says("攻击: +"));
}

TEST_F(BreaksTest, SixPiecesMakeHimMighty) {
  showDialog("HeroDetail", record(kPurple), Json(), HERO_OPEN_TYPE::HERO_PANEL);
  pass(0.6);
  const int64_t used = Uinfo::getInfoFromLocal(InfoType::BAG).size();
  tap("btn_mighty");
  pass(0.2);
  tap("slot_3");
  EXPECT_EQ(part("slot_3")["lbl_name"].text(), "玄武铠");
  tap("btn_break");
  EXPECT_TRUE(says("装备不足"));
  tap("btn_fill");
  tap("btn_break");
  pass(0.3);
  EXPECT_EQ(record(kPurple)["mighty_type"].whole(), 1);
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::BAG).size(), used - 6);
  EXPECT_TRUE(says("攻击: +300"));
  pass(2);
  EXPECT_FALSE(isShow("HeroSecondBreak"));

  showDialog("HeroSecondBreak", kPurple);
  EXPECT_EQ(part("slot_1")["lbl_name"].text(), "攻击秘技");
  pass(3);                                                 // the toasts have gone
  tap("btn_fill");
  EXPECT_TRUE(says("没有符合条件的装备"));
}

TEST(MightyGear, HasTheFullArtOfItsPlace) {
  const struct {
    int type, slot;
    const char* washed;
    bool fits;
  } kCases[] = {{3, 3, "2|5,2|5,2|5,2|5", true},  {3, 3, "2|5,2|4,2|5,2|5", false}, {3, 3, "1|5,1|5,1|5,1|5", false},
                {3, 4, "2|5,2|5,2|5,2|5", false}, {2, 2, "1|5,1|5,1|5,1|5", true},  {6, 6, "3|5,3|5,3|5,3|5", true}};
  for (const auto& [type, slot, washed, fits] : kCases)
    EXPECT_EQ(fitsBreak({Json::map({{"e_type", type}, {"wash_info", washed}})}, slot), fits) << washed << " in " << slot;
}

}  // namespace
