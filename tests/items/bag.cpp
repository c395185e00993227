// The bag, and what can be done with an item out of it.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/bonuses.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_ids.h"
#include "game/player/records.h"
#include "tests/stage.h"

namespace {

// Enters the city and leaves opening the bag to each test, because some must first set what the
// server will answer.
class BagTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  // Counts the children of the list's inside, empty places included, not the kinds of items held.
  size_t cells(std::string_view list) const { return part(list).node()->inside().children().size(); }
  void holdKinds(int count) {                              // so many kinds of items
    constexpr int kMarch = 11004;
    Json held = Json::array({Json::map({{"itemid", kMarch}, {"count", 0}})});               // used up
    // The used-up row is already in the list, so the size may reach count before the last row is
    // added. For 25 kinds the list ends with 26 rows, for 0 it keeps just the used-up one, which
    // must not take a place.
    for (const Json& row : ConfigData::rows("item"))
      if (row["show_in_bag"].whole() == 1 && held.size() <= count) held.add(Json::map({{"itemid", row["itemid"]}, {"count", 7}}));
    answer("getItemsInfo", ok(held));
  }
};

TEST_F(BagTest, EmptyPlacesFollowTheItems) {
  // The numbers fit whole rows of five with one empty row after them, and 30 places at least: 25 +
  // 5 is 30, while 26 is rounded up to 30 and gets 35.
  for (const auto& [kinds, places] : {std::pair(0, 30u), {25, 30u}, {26, 35u}, {30, 35u}}) {
    holdKinds(kinds);
    showDialog("ModBag");
    pass(0.3);
    EXPECT_EQ(cells("list_item"), places) << kinds;
    DialogManager.closeDialogByName("ModBag");
  }
}

TEST_F(BagTest, NewKindsAreMarkedOnce) {
  showDialog("ModBag");
  pass(0.5);
  EXPECT_TRUE(cell("list_item", 1)["new"].shown()) << "also after the server's answer";
  EXPECT_EQ(cell("list_item", 1)["count"].text(), "x90") << "the jade seal leads";
  // Leaving the tab and coming back is what takes the mark away; the server's answer alone must
  // not.
  tap("btn_equip");
  tap("btn_item");
  EXPECT_FALSE(cell("list_item", 1)["new"].shown());
}

TEST_F(BagTest, AFetchedTabAsksNoMore) {
  showDialog("ModBag");
  answer("getUserEquip", refuse(""));
  for (const int asked : {1, 2}) {                         // a refusal is asked again
    const int before = times("getUserEquip");
    tap("btn_equip");
    pass(0.3);
    EXPECT_EQ(times("getUserEquip"), before + 1) << asked;
    // The places come from the capacity, so they are there even when the pieces could not be
    // fetched.
    EXPECT_EQ(cells("list_equip"), 120u);
    tap("btn_item");
  }
  const int items = times("getItemsInfo");
  tap("btn_equip");
  tap("btn_item");
  pass(0.3);
  EXPECT_EQ(times("getItemsInfo"), items);
  tap("btn_treasure");
  EXPECT_TRUE(says("进入赛季后开放宝物"));
}

TEST_F(BagTest, CellsAreBoughtForGold) {
  showDialog("ModBag");
  tap("btn_equip");
  pass(0.3);
  // The second enlargement costs more than the first, and each adds ten places. Gold is read anew
  // in each round, so each price is checked by itself.
  for (const auto& [price, places] : {std::pair(100, "/130"), {120, "/140"}}) {
    const int64_t gold = getItemNum(GOLD);
    tap("btn_addCap");
    EXPECT_TRUE(says(fmt::format("需要{}元宝", price)));
    tap("btn_yes");
    pass(0.5);
    EXPECT_EQ(getItemNum(GOLD), gold - price);
    EXPECT_TRUE(text("lbl_cap").ends_with(places)) << text("lbl_cap");
  }
}

TEST_F(BagTest, AnItemIsUsedOnce) {
  constexpr int kWine = 14002;
  const int64_t held = getItemNum(kWine), stamina = getItemNum(STAMINA);
  showDialog("BagDetailItem", kWine);
  tap("btn_more");
  tap("btn_use");
  pass(0.3);
  // The window starts at one and btn_more makes it two. Stamina rises by 100, so each is worth 50.
  EXPECT_EQ(sent("useItem"), Json::array({kWine, 2}));
  EXPECT_EQ(getItemNum(kWine), held - 2);
  EXPECT_EQ(getItemNum(STAMINA), stamina + 100);

  // This refusal leads on to the smithy's window, and the count stays at what the first use left.
  answer("useItem", refuse("请去铁匠铺合成"));
  showDialog("BagDetailItem", kWine);
  tap("btn_use");
  pass(0.3);
  EXPECT_EQ(getItemNum(kWine), held - 2);
  EXPECT_EQ(opened(), "EquipComb ");

  showDialog("BagDetailItem", 2001);                       // the plan of a sword
  tap("btn_use");
  EXPECT_EQ(text("lbl_name1"), "铁剑");
  DialogManager.closeDialogByName("EquipComb");

  showDialog("BagDetailItem", 30001);                      // a plan, which is used elsewhere
  tap("btn_use");
  EXPECT_TRUE(says("集齐图纸") && isShow("BagDetailItem"));
}

TEST_F(BagTest, WhatHelpsForAWhileIsAddedToWhatIsLeft) {
  constexpr int64_t kDay = 86400;
  const struct {
    int item;
    // A function and not a value, because the end is read both before and after the use.
    int64_t (*end)();
    int64_t longer;
  } kCases[] = {{11007, Uinfo::getProtectTs, kDay},
                {14012, [] { return Uinfo::getInfoFromLocal(InfoType::PLAYER)["vip_ts"].whole(); }, 7 * kDay},
                {11003, [] { return Uinfo::getUserBuffEndTime(USER_BUFF_TYPE::MARCH_SPEED); }, kDay}};
  for (const auto& [item, end, longer] : kCases) {
    // An effect that has run out counts from now, one still running from its end. With an hour
    // left, a day's item must end in 25 hours. Two seconds of tolerance cover the time that passes
    // in between.
    const int64_t before = std::max(end(), getSvcTime());
    showDialog("BagDetailItem", item);
    tap("btn_use");
    pass(0.5);
    EXPECT_NEAR(static_cast<double>(end() - before), static_cast<double>(longer), 2) << item;
  }
}

TEST_F(BagTest, AnItemIsSoldForWhatTheQuestionSays) {
  constexpr int kPill = 14009;
  const int64_t held = getItemNum(kPill), silver = getItemNum(SILVER);
  showDialog("BagDetailItem", kPill);
  tap("btn_more10");
  tap("btn_sell");
  // One and ten more are eleven pills, at 20 silver each.
  EXPECT_TRUE(says("可获得220银币"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(kPill), held - 11);
  EXPECT_EQ(getItemNum(SILVER), silver + 220);
  EXPECT_FALSE(isShow("BagDetailItem"));
}

TEST_F(BagTest, APasswordGuardsWhatIsPrecious) {
  const struct {
    int item;
    const char* asks;
  } kCases[] = {{6006, ""}, {6007, "Bag_inputPassword"}};  // of quality 3 and 4
  changing(InfoType::BAG_LOCK) = Json::map({{"is_lock", 1}});
  for (const auto& [item, asks] : kCases) {
    showDialog("BagDetailItem", item);
    opened();
    showDialog("BagDetailItem", item);
    tap("btn_sell");
    tap("btn_yes");
    pass(0.3);
    EXPECT_NE(opened().find(asks), std::string::npos);
    // Holds in both rounds: for 6007 the last sale sent is still that of 6006, as nothing goes out
    // before the password is given.
    EXPECT_EQ(sent("sellItem"), Json::array({6006, 1, ""}));
  }
}

TEST_F(BagTest, ATapAnywhereClosesADescription) {
  for (const Point place : {Point{10, 10}, Point{375, 667}}) {
    showDialog("ItemDetailDesc", 1001);
    // Touches the screen at a bare point instead of tapping a widget, since the place must not
    // matter.
    running.touches.press(1, place);
    lift();
    EXPECT_FALSE(isShow("ItemDetailDesc")) << place.x;
  }
}

TEST_F(Stage, TheCastleMovesByAnOrder) {
  logIn("beginner");
  enterCity();
  const Json home = Uinfo::getCastleId();
  showDialog("BagDetailItem", 11000);
  tap("btn_more");                                         // one at a time
  EXPECT_EQ(text("lbl_count"), "1");
  // Read after btn_more has been shown to leave the count at one, so the use below must cost
  // exactly one order.
  const int64_t held = getItemNum(11000);
  showDialog("BagDetailItem", 11000);
  tap("btn_use");
  pass(0.5);
  EXPECT_NE(Uinfo::getCastleId().whole(), home.whole());
  EXPECT_EQ(getItemNum(11000), held - 1);
}

}  // namespace
