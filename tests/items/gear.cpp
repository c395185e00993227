// Equipment: how it is drawn, put on and broken up.
#include "game/items/gear.h"

#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "tests/stage.h"

namespace {

// Enters the city first, as the tests take their pieces from the bag and the heroes of the player
// there.
class GearTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  Json inBag(int quality) const { return rows::find(Uinfo::getInfoFromLocal(InfoType::BAG), "e_qua", quality); }
};

TEST_F(GearTest, StarsAndRecastLevelAreDrawn) {
  // A pair in wash_info gives a star's place and level, as in "1|3,2|5". Level 3 of 5 is open and
  // 5 of 5 full, a pair of zeros shows nothing, and a piece of quality 1 shows no stars even when
  // it has been washed.
  const struct {
    const char *washed, *stars;                            // "-" hidden, "o" open, "x" full
    int quality, recast;
    const char* level;
  } kCases[] = {{"", "----", 4, 0, ""}, {"1|3,2|5", "ox--", 4, 7, "+7"}, {"0|0,2|5", "-x--", 4, 10, "+10"}, {"1|3", "----", 1, 0, ""}};
  // Drawing again on the same cell must also clear it: the last row has to hide the star and empty
  // the "+10" that the row before it left.
  const NodePtr node = layouts::make("bag_item_one");      // the same cell for all of them
  const Widget cell(node);
  for (const auto& [washed, stars, quality, recast, level] : kCases) {
    drawGear(cell, {Json::map({{"e_id", 125}, {"e_qua", quality}, {"wash_info", washed}, {"e_max_star_level", 5}, {"e_recast", recast}})});
    for (int place = 1; place <= 4; ++place)
      EXPECT_EQ(cell[fmt::format("star_{}", place)].shown(), stars[place - 1] != '-') << washed << " " << place;
    EXPECT_EQ(cell["recast"].text(), level);
  }
}

TEST_F(GearTest, TheRecastAddsByLevels) {
  const auto piece = [](int id, int level) { return Gear{Json::map({{"ue_id", 1}, {"e_id", id}, {"e_recast", level}, {"e_val", 30}})}; };
  EXPECT_EQ(nextRecastValue(piece(125, 0)), 100);
  // The gain of the next level is the same at 0 and at 4, and at 10 there is no next one. Three
  // levels on a base of 30 thus read 30 + 3 * 100 = 330.
  EXPECT_EQ(nextRecastValue(piece(125, 4)), 100);
  EXPECT_EQ(nextRecastValue(piece(125, 10)), std::nullopt);
  EXPECT_EQ(nextRecastValue(piece(101, 0)), std::nullopt) << "white pieces are never recast";
  EXPECT_EQ(recastText(piece(125, 3)), "攻击+330");
  EXPECT_EQ(piece(125, 3).name(), "破军戟 +3");
  EXPECT_EQ(othersOfItsMake(piece(125, 0)).size(), 3u);
}

TEST_F(GearTest, APieceTakesThePlaceOfAnother) {
  // The second hero: the ids count from 0, the cells in the window from 1.
  const int hero = HeroOperate::ids(Duty::Army)[1];
  const Gear piece{inBag(6)};
  // Looks into the hero's gear at each call, so the piece in the slot can be compared before and
  // after the change.
  const auto worn = [&] { return rows::find(Uinfo::getInfoFromLocal(InfoType::EQUIP, hero), "e_type", piece.slot())["ue_id"].whole(); };
  const int64_t before = worn(), used = Uinfo::getInfoFromLocal(InfoType::BAG).size();
  showDialog("BagDetailEquip", piece.row);
  EXPECT_EQ(text("btn_main"), "洗炼");
  tap(cell("heroes", 2)["slot_1"]);
  EXPECT_EQ(text("btn_main"), "替换");
  tap("btn_main");
  pass(0.5);
  EXPECT_EQ(sent("putOnEquip"), Json::array({hero, piece.uid()}));
  EXPECT_EQ(worn(), piece.uid());
  EXPECT_TRUE(rows::find(Uinfo::getInfoFromLocal(InfoType::BAG), "ue_id", before));
  // One piece leaves the bag and the one taken off comes in, so the size stays.
  EXPECT_EQ(Uinfo::getInfoFromLocal(InfoType::BAG).size(), used);
  EXPECT_FALSE(isShow("BagDetailEquip"));
}

TEST_F(GearTest, ABrokenPieceLeavesWhatTheQuestionNames) {
  const Json piece = inBag(2);
  showDialog("BagDetailEquip", piece);
  // The refusal comes first, since it must leave piece, window and goods untouched for the second
  // round. The 9 prestige given lie within the 8 to 12 that the question names.
  for (const bool accepted : {false, true}) {
    answer("sellUserEquip", accepted ? ok(Json::parse(R"([{"itemid": 18, "count": 9}, {"itemid": 6003, "count": 2}])")) : refuse("密码错误"));
    const int64_t prestige = getItemNum(PRESTIGE), coal = getItemNum(6003);
    tap("btn_sell");
    EXPECT_TRUE(says("威望x(8-12)"));
    tap("btn_yes");
    pass(0.3);
    EXPECT_EQ(getItemNum(PRESTIGE) - prestige, accepted ? 9 : 0);
    EXPECT_EQ(getItemNum(6003) - coal, accepted ? 2 : 0);
    EXPECT_EQ(!rows::find(Uinfo::getInfoFromLocal(InfoType::BAG), "ue_id", piece["ue_id"].whole()), accepted);
    EXPECT_EQ(isShow("BagDetailEquip"), !accepted);
    // Closes the notice of the refusal, which would otherwise lie over the button for the second
    // round.
    if (!accepted) tap("btn1");
  }
}

TEST_F(GearTest, SomeBlueprintsComeBackToWhoHasTheRight) {
  const auto blueprints = [] {
    int64_t all = 0;
    for (int item = 2001; item <= 2030; ++item) all += getItemNum(item);
    return all;
  };
  const auto breakUp = [&](int quality) {                  // all of it: how many have come back, of how many pieces
    const int64_t before = blueprints();
    const Json bag = Uinfo::getInfoFromLocal(InfoType::BAG);
    int64_t broken = 0;
    // Asks the server for each piece directly, without the window. gained(2) books what comes
    // back, so that blueprints() can count it once the replies are in.
    for (const Json& piece : bag)
      if (piece["e_qua"].whole() == quality) ask(session(), Request("sellUserEquip", piece["ue_id"], "").store(gained(2))), ++broken;
    pass(1);
    return std::pair(blueprints() - before, broken);
  };
  // A fixed seed makes the chance below come out the same at each run.
  dice().seed(1);
  EXPECT_EQ(breakUp(4).first, 0);
  constexpr int kRight = 336;                              // in the VIP shop
  // The right is fetched only after the purchase has been answered; asked sooner, the record could
  // still lack it.
  ask(session(), Request("buyVipShopItemGold", kRight, 1).store([](const Reply&) { refetch(session(), {InfoType::USER_CONST_FUNC}); }));
  pass(0.5);
  showDialog("BagDetailEquip", inBag(5));
  tap("btn_sell");
  EXPECT_TRUE(says("50%几率返还"));
  // Takes another quality than the first round, which has used up its own pieces. At even odds
  // some come back but not all, so the count must lie strictly between none and one for each
  // piece.
  const auto [back, broken] = breakUp(5);
  EXPECT_GT(back, 0);
  EXPECT_LT(back, broken);
}

}  // namespace
