// The smithy: its doors, what is forged, and what is recast.
#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/items/items.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/records.h"
#include "game/player/worn.h"
#include "tests/stage.h"

namespace {

using BuildingType::PALACE;

// Follows pieces of gear from the doors of the smithy through the order, the hurrying and the
// fetching, and does the same for recasting. A finished order stays with ProduceTeam until
// getCombEquip fetches it or a next order hands it over, and just then does the piece reach the
// player. The first fixture sets the levels that open things; Recast logs in another player and
// starts on the recast page. Counts of requests, materials and pieces are compared around each
// step, so a double tap or a refusal that cost something would show.
class Smithy : public Stage {
 protected:
  Smithy() { enterCity(); }
  static void levels(int palace, int lord) {
    PropertyInfo::setBuildingLvByType(PALACE, palace);
    changing(InfoType::PLAYER).set("ulevel", lord);
  }
};

TEST_F(Smithy, OpensTheRecastToGrownLords) {
  // The recast needs palace 33 and lord 166 together. The first two rows miss one of them by a
  // single level.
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
  levels(26, 22);                                          // at any level of the lord
  showDialog("ModEquipComb_Preview");
  pass(0.2);
  // The door is held across the hiring, so its label has to change in place from level 1 to level
  // 3.
  const Widget door = cell("list", 2);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.1 铁匠");
  tap(door["btn_employ"]);
  pass(0.2);
  tap("btn");
  pass(0.5);
  EXPECT_EQ(door["lbl_smith"].text(), "Lv.3 铁匠");
}

TEST_F(Smithy, ShowsWhatTheLordMayKnow) {
  // Higher lords see more models, from 12 to 36. The last visible one may still be locked, as at
  // lord 4, where it waits for level 5.
  constexpr struct {
    int lord, models;
    const char* best;                                      // what is said about the last one
  } kCases[] = {{4, 12, "主公5级解锁"}, {9, 12, "打造时间：00:10:00"}, {12, 18, "主公20级解锁"}, {125, 36, "打造时间：07:13:20"}};
  for (const auto& [lord, models, best] : kCases) {
    levels(26, lord);
    showDialog("EquipComb", Json(), Json(), 6);            // the best tally
    ASSERT_TRUE(cell("list", models)["halo"].shown()) << lord;
    // The halo above shows that the last model is the selected one; this count shows that no
    // further models follow it.
    EXPECT_EQ(part("list").node()->inside().children().size(), static_cast<size_t>(models));
    EXPECT_EQ(text("lbl_comb_tip"), best);
    // The button belongs to a model that can be forged, whose text gives a forging time; a text
    // about a missing level hides it.
    EXPECT_EQ(part("btn_comb").shown(), std::string_view(best).starts_with("打造"));
  }
}

TEST_F(Smithy, ForgesOnceForItsMaterials) {
  constexpr int kSword = 101, kCoal = 6003;
  const int64_t silver = getItemNum(SILVER), coal = getItemNum(kCoal);
  showDialog("ModEquipComb_Preview", kSword);
  ASSERT_EQ(text("lbl_name1"), "柴刀");
  tap("btn_comb");
  // The second tap comes before the answer and must not order again, so 400 silver and 3 coal are
  // paid a single time.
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
  // The end of the work adds nothing to the gear yet; the piece arrives with this call.
  ProduceTeam::getCombEquip(ProduceType::EQUIP);
  pass(0.5);
  EXPECT_EQ(Uinfo::getAllUserEquip().size(), before + 1);
  for (int next = 0; next < 2; ++next) {                   // the second order hands over the first piece
    showDialog("EquipComb", kSword);
    tap("btn_comb");
    pass(1);
    EXPECT_TRUE(ProduceTeam::isProducingExist(ProduceType::EQUIP));
    pass(120);
  }
  // One piece was fetched by hand and one was handed over by the second order of the loop. The
  // piece of that second order still waits, which makes two and not three.
  EXPECT_EQ(Uinfo::getAllUserEquip().size(), before + 2);
}

TEST_F(Smithy, IsHurriedByItsSmithThenForGold) {
  constexpr int kArmour = 121, kHelp = 600;
  showDialog("EquipComb", kArmour);
  tap("btn_comb");
  pass(1);
  const int64_t left = ProduceTeam::getLeftTime(ProduceType::EQUIP), gold = getItemNum(GOLD);
  // Leaves more than one further help of 600 seconds after the first, so that there is surely
  // something left to pay for.
  ASSERT_GT(left, 2 * kHelp);
  tap("btn_iron_free");
  pass(1);
  // The clock runs on while the test waits, hence the tolerance of 5 seconds.
  EXPECT_NEAR(static_cast<double>(ProduceTeam::getLeftTime(ProduceType::EQUIP)), static_cast<double>(left - kHelp), 5);
  EXPECT_TRUE(says("本次已使用铁匠加速") && !part("btn_iron_free"));
  tap("btn_quick");
  tap("btn_yes");
  pass(1);
  // One gold for each minute begun: 1201 seconds left make (1201 + 59) / 60 = 21, while exactly
  // 1200 make 20.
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
  // Closes the message but not the smithy below it, where the order can be given again.
  hostOf(Host::Info).closeAllDialog();
  EXPECT_TRUE(part("btn_comb").shown());
}

class Recast : public Stage {
 protected:
  Recast() {
    logIn("season");                                       // the only one who is grown enough
    enterCity();
    showDialog("EquipRecast");                             // the sword of his first hero
  }
  // Works on the open recast page: the slot opens a list, the first piece is ticked and the choice
  // confirmed. It must be called again after another item was selected, because that drops the
  // choice.
  void chooseOther() {                                     // that he has in the bag
    tap("stuff_1");
    tap(cell("list", 1)["check"]);
    tap("btn_ok");
  }
  // Looks the sword up anew at each call among the gear of the first hero in the army, so it shows
  // the state after a fetch and not an older copy.
  static Gear first() { return {rows::find(Uinfo::getInfoFromLocal(InfoType::EQUIP, HeroOperate::ids(Duty::Army).front()), "e_id", 131)}; }
};

TEST_F(Recast, SaysWhyAPieceCanNotGoOn) {
  // A full piece, a lord too low for the next step, a make that can not be recast, and one that
  // merely lacks its second piece. Just the last shows the button.
  const struct {
    int make, recast;
    const char* says;
  } kCases[] = {{131, 10, "重铸等级已满"}, {131, 9, "需要主公等级184级"}, {113, 0, "该装备无法重铸"}, {131, 0, "选择装备"}};
  for (const auto& [make, recast, word] : kCases) {
    // The bag is replaced by this single piece, so el(1), which counts from 1, is the one shown.
    changing(InfoType::BAG) = Json::array({Json::map({{"ue_id", 5}, {"e_id", make}, {"e_qua", 6}, {"e_recast", recast}})});
    showDialog("EquipRecast", Uinfo::getInfoFromLocal(InfoType::BAG).el(1));
    EXPECT_TRUE(says(word)) << make << " " << recast;
    EXPECT_EQ(part("btn_recast").shown(), recast == 0 && make == 131);
  }
}

TEST_F(Recast, TakesTheChosenPieceOnce) {
  const size_t bag = Uinfo::getInfoFromLocal(InfoType::BAG).size();
  tap("btn_recast");
  ASSERT_TRUE(says("重铸材料不足"));
  tap("btn1");
  chooseOther();
  tap(cell("items", 2));
  // Going to the second item and back must empty the slot; otherwise a piece chosen for one item
  // could be used up for another.
  tap(cell("items", 1));
  EXPECT_TRUE(says("选择装备")) << "the choice went with the piece";
  chooseOther();
  tap("btn_recast");
  EXPECT_TRUE(says("倚天剑 +7"));
  tap("btn_yes");
  pass(1);
  // The chosen piece leaves the bag as soon as the work begins, not when it is fetched.
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::BAG).size(), bag - 1);
  ASSERT_TRUE(isShow("EquipComb_Forge") && says("攻击+1200"));
  tap("btn_list");
  EXPECT_EQ(text("btn_recast"), "重铸中");
  // During the work the same button leads back to the forge, where the help and the finish for
  // gold are offered.
  tap("btn_recast");
  pass(0.3);
  tap("btn_iron_free");
  pass(1);
  tap("btn_quick");
  tap("btn_yes");
  pass(1);
  EXPECT_TRUE(DialogManager.order().empty());
  const auto attack = [] { return HeroOperate::getHeroByHid(first().hero()).row["h_atk"].whole(); };
  // Taken after the work has ended but before the fetch, so the gain below is shown to come with
  // the fetch.
  const int64_t before = attack();
  ProduceTeam::getCombEquip(ProduceType::EQUIPRECAST);
  pass(1);
  EXPECT_EQ(std::pair(first().recast(), first().row["e_atk"].whole()), std::pair(1, int64_t{1200}));
  // The hero gains 100 and not the full 1200 of the recast piece.
  EXPECT_EQ(attack(), before + 100);
}

TEST_F(Recast, LosesNothingByARefusal) {
  answer("recastEquip", refuse("材料不足"));
  const size_t bag = Uinfo::getInfoFromLocal(InfoType::BAG).size();
  chooseOther();
  tap("btn_recast");
  tap("btn_yes");
  pass(1);
  EXPECT_TRUE(says("材料不足") && !isShow("EquipComb_Forge"));
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::BAG).size(), bag);
}

// A piece that waits to be fetched is told anew with every answer: it closes nothing that he has opened meanwhile.
TEST_F(Recast, ClosesItsScreensOnlyWhenItEnds) {
  ProduceTeam::take(Json::parse(R"([{"type": "equipRecast", "get": 1, "leftTime": 0, "data": {"ue_id": 1}}])"));
  showDialog("EquipComb_Forge");
  ProduceTeam::refreshLocal();
  pass(0.2);
  EXPECT_TRUE(isShow("EquipComb_Forge"));
}

}  // namespace
