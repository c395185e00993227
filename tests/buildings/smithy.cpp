// The smithy: its doors, what is forged, and what is recast.
#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/player/kept.h"
#include "game/player/uinfo.h"
#include "tests/stage.h"

namespace {

using BuildingType::PALACE;

class Smithy : public Stage {
 protected:
  Smithy() { enterCity(); }
  static void levels(int palace, int lord) {
    PropertyInfo::setBuildingLvByType(PALACE, palace);
    changing(InfoType::PLAYER).set("ulevel", lord);
  }
};

TEST_F(Smithy, OpensTheRecastToGrownLords) {
  constexpr struct {
    int palace, lord;
    bool isOpen;
  } kCases[] = {{32, 166, false}, {40, 165, false}, {33, 166, true}};
  for (const auto& [palace, lord, isOpen] : kCases) {
    levels(palace, lord);
    showDialog("ModEquipComb_Preview");
    EXPECT_EQ(cell("list", 1)["pnl_act"].shown(), isOpen) << palace << " " << lord;
    EXPECT_EQ(says("官府33级 主公166级开放"), !isOpen);
    EXPECT_TRUE(cell("list", 2)["btn_enter"].shown());
  }
}

TEST_F(Smithy, HiresWhoServesThere) {
  showDialog("ModEquipComb_Preview");
  pass(0.2);
  const Widget door = cell("list", 2);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.1 铁匠");
  tap(door["btn_employ"]);
  pass(0.2);
  tap("btn");
  pass(0.5);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.8 铁匠");
}

TEST_F(Smithy, ShowsWhatTheLordMayKnow) {
  constexpr struct {
    int lord, models;
    const char* best;                                      // what is said about the last one
  } kCases[] = {{4, 12, "主公5级解锁"}, {9, 12, "打造时间：00:10:00"}, {12, 18, "主公20级解锁"}, {125, 36, "打造时间：07:13:20"}};
  for (const auto& [lord, models, best] : kCases) {
    levels(26, lord);
    showDialog("EquipComb", Json(), Json(), 6);            // the best tally
    ASSERT_TRUE(cell("list", models)["halo"].shown()) << lord;
    EXPECT_EQ(part("list").node()->inside().children().size(), static_cast<size_t>(models));
    EXPECT_EQ(text("lbl_comb_tip"), best);
    EXPECT_EQ(part("btn_comb").shown(), std::string_view(best).starts_with("打造"));
  }
}

TEST_F(Smithy, ForgesOnceForItsMaterials) {
  constexpr int kSword = 101, kCoal = 6003;
  const int64_t silver = getItemNum(SILVER), coal = getItemNum(kCoal);
  showDialog("ModEquipComb_Preview", kSword);
  ASSERT_EQ(text("lbl_name1"), "柴刀");
  tap("btn_comb");
  tap("btn_comb");
  pass(1);
  EXPECT_EQ(times("combEquip"), 1);
  EXPECT_EQ(silver - getItemNum(SILVER), 400);
  EXPECT_EQ(coal - getItemNum(kCoal), 3);
  EXPECT_EQ(text("lbl_name2"), "柴刀");
  tap("btn_moveToLeft");
  EXPECT_TRUE(part("lbl_name1") && !part("btn_comb"));
  pass(120);
  EXPECT_FALSE(isShow("EquipComb"));
  const size_t before = Uinfo::getAllUserEquip().size();
  ProduceTeam::getCombEquip(ProduceType::EQUIP);
  pass(0.5);
  EXPECT_EQ(Uinfo::getAllUserEquip().size(), before + 1);
}

TEST_F(Smithy, IsHurriedByItsSmithThenForGold) {
  constexpr int kArmour = 121, kHelp = 600;
  showDialog("EquipComb", kArmour);
  tap("btn_comb");
  pass(1);
  const int64_t left = ProduceTeam::getLeftTime(ProduceType::EQUIP), gold = getItemNum(GOLD);
  ASSERT_GT(left, 2 * kHelp);
  tap("btn_iron_free");
  pass(1);
  EXPECT_NEAR(static_cast<double>(ProduceTeam::getLeftTime(ProduceType::EQUIP)), static_cast<double>(left - kHelp), 5);
  EXPECT_TRUE(says("本次已使用铁匠加速") && !part("btn_iron_free"));
  tap("btn_quick");
  tap("btn_yes");
  pass(1);
  EXPECT_EQ(gold - getItemNum(GOLD), (left - kHelp + 59) / 60);
  EXPECT_FALSE(isShow("EquipComb"));
}

TEST_F(Smithy, StaysAsItWasAfterARefusal) {
  showDialog("EquipComb", 101);
  answer("combEquip", refuse("铁匠铺繁忙"));
  const int64_t silver = getItemNum(SILVER);
  tap("btn_comb");
  pass(0.5);
  EXPECT_TRUE(says("铁匠铺繁忙") && getItemNum(SILVER) == silver);
  hostOf(Host::Info).closeAllDialog();
  EXPECT_TRUE(part("btn_comb").shown());
}

}  // namespace
