// Where resources lie, and where more of them come from.
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

// Drives the page that offers resources through real taps and checks both the player's holdings
// and the texts shown. The fixture enters the city. Its open() shows the page for one item id with
// a callback that counts closings in left, while row() and tabs() read the screen. Cases change
// the local records through changing() or set() and then let a moment pass, so that an open page
// can follow. The last case turns to the storehouse page, which sets the same resources against
// the room for them.
constexpr int kFirstPack = 10001, kVipGreen = 17201;

class Resources : public Stage {
 protected:
  Resources() { enterCity(); }
  void open(int item) {
    openGetResource(item, {.screen = UI_TYPE::PLAYERINFOBAR, .way = WAY_TYPE::NORMAL_PLAYERINFOBAR_RES, .then = [this] { ++left; }});
    pass(0.4);
  }
  Widget row(int number) const { return cell("items", number); }
  std::string tabs() const {
    std::string all;
    for (int tab = 1; tab <= 4; ++tab)
      if (const Widget button = part(fmt::format("btn_tab_{}", tab))) all += button["lbl_count"].text() + " ";
    return all;
  }
  void set(int item, int64_t count) { changing(InfoType::ITEM).set(std::to_string(item), count); }

  int left = 0;
};

TEST_F(Resources, ComeFromPacksThatAreBoughtAndOpened) {
  changing(InfoType::RESOURCE).set("num_coin", 50000);
  open(SILVER);
  EXPECT_EQ(tabs(), "50000 2840K 4100K 960000 ");
  const int64_t gold = getItemNum(GOLD);
  tap(row(1)["btn_use"]);
  EXPECT_TRUE(says("道具数量不足"));
  tap(row(1)["btn_buy"]);
  EXPECT_TRUE(says("购买小袋银币需要10元宝，是否确认"));
  // The question alone must send nothing; the purchase goes out after btn_yes.
  EXPECT_EQ(times("buyGoldShopSells"), 0);
  tap("CheckBox_close");
  tap("btn_yes");
  pass(0.3);
  tap(row(1)["btn_buy"]);                                  // without another question
  pass(0.3);
  // Two purchases at 10 gold make 20, though the second one was not confirmed.
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  EXPECT_EQ(row(1)["lbl_count"].text(), "x2");
  tap(row(1)["btn_use"]);
  pass(0.3);
  // 50000 held plus the 10000 of one opened pack.
  EXPECT_EQ(getItemNum(SILVER), 60000);
  EXPECT_EQ(row(1)["lbl_count"].text(), "x1");
  EXPECT_EQ(tabs(), "60K 2840K 4100K 960K ");
  tap("btn_close");
  EXPECT_EQ(left, 1);
  open(WOOD);
  tap(row(1)["btn_buy"]);
  EXPECT_TRUE(says("购买小袋木材需要10元宝"));
}

TEST_F(Resources, PacksHoldWhatTheirTextsSay) {
  for (int pack = kFirstPack; pack < kFirstPack + 16; ++pack) {
    // The packs run through four resources in turn: 10001 gives SILVER + 0, 10004 gives SILVER + 3
    // and 10005 begins at SILVER again.
    const int resource = (pack - kFirstPack) % 4 + SILVER;
    const int64_t before = getItemNum(resource);
    ask(session(), purchase(pack, Show::None));
    ask(session(), Request("useItem", pack, 1).store(gained(2)));
    pass(0.2);
    // The text counts in 万, which is 10000, so a gain of 20000 has to read 2万.
    const std::string gain = fmt::format("获得{}万{}", (getItemNum(resource) - before) / 10000, getItemInfo({resource}).name);
    EXPECT_EQ(getItemInfo({pack}).detail["desc2"].text(), gain);
  }
}

TEST_F(Resources, OpenWithWhatThePlayerLacks) {
  PropertyInfo::setBuildingLvByType(BuildingType::PALACE, 9);
  open(IRON);
  EXPECT_EQ(tabs(), "3250K 2840K 4100K ");                 // iron comes later
  EXPECT_TRUE(says("小袋银币"));
  tap("btn_close");
  open(1004);                                              // nobody knows it
  EXPECT_FALSE(isShow("GetResource"));
  // The count still stems from the close above: a page that does not open must not run the
  // callback either.
  EXPECT_EQ(left, 1);

  set(kVipGreen, 0);
  open(1002);
  EXPECT_TRUE(row(2)["pnl_go"].shown() && !row(2)["pnl_buy"].shown() && !row(2)["pnl_use"].shown());
  set(kVipGreen, 1);
  pass(0.1);
  EXPECT_TRUE(!row(2)["pnl_go"].shown() && row(2)["pnl_use"].shown());
  EXPECT_TRUE(row(1)["pnl_buy"].shown() && !row(1)["pnl_use"].shown());
  changing(InfoType::PLAYER).set("ulevel", 29);
  pass(0.1);
  EXPECT_TRUE(says("需要主公Lv.30才可解锁"));
  tap("btn_close");

  PropertyInfo::setBuildingLvByType(BuildingType::SHOP, 0);
  open(SILVER);
  EXPECT_TRUE(says("报告主公，商店建筑尚未完成") && !isShow("GetResource"));
  EXPECT_EQ(left, 2);
}

TEST_F(Resources, AreKeptInTheStorehouse) {
  ConfigData::take(Json::parse(R"({"cfg_lv_store": [{"store_lv": 21, "store_coin": 333, "store_wood": 5000, "store_food": 7000000}]})"));
  changing(InfoType::TECH) = Json::parse(R"([{"tid": 603}])");   // 15 percent more room
  // 333 * 1.15 is 382.95 and shows as 383, so 383 coins are exactly full. Wood has room for 5000 *
  // 1.15 = 5750, and its 575 carry no mark for full.
  changing(InfoType::RESOURCE).set("num_coin", 383);
  changing(InfoType::RESOURCE).set("num_wood", 575);
  showDialog("Storage");
  EXPECT_TRUE(says("仓库21级") && says("383/383(满)") && says("575/5750\n"));
  EXPECT_TRUE(says("高级重建家园次数x21"));
  // A refused answer must still leave a usable page, with the refusal and the count of rebuilds
  // both readable.
  answer("getStoreBuildingInfo", refuse("稍后再试"));
  showDialog("Storage");
  EXPECT_TRUE(says("稍后再试") && says("高级重建家园次数x21"));
}

}  // namespace
