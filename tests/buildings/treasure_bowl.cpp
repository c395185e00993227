// The treasure bowl against the local game: every number that shows is the one that is paid and gained, and nothing stays blocked.
#include "engine/time.h"
#include "game/buildings/bowl.h"
#include "game/city/building_manager.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

// Plays the treasure bowl with its bags, its exchange of resources and its packing of bales, and
// compares the numbers on the page with what the holdings gain and lose. The fixture enters the
// city and waits a little over a second before a case begins. record() builds an answer with
// chosen states for the cases that need a special day; the others run on the server's own bowl.
// Several cases let time pass across midnight, a waiting time or an animation, since the page has
// to follow the clock while it stays open.
class TreasureBowl : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    pass(1.1);
  }
  // The record of the bowl: bags two by two, so that a state is easily seen.
  static Json record(std::string_view states, int status = 1, int64_t wait = 0, int offer = 0) {
    std::string bags;
    // Writes item, count and price of eight bags. Bag 1 becomes 13002|1|1000 and bag 3 becomes
    // 13001|3|3000, as the item follows the remainder by three.
    for (int bag = 1; bag <= 8; ++bag) bags += fmt::format("{}1300{}|{}|{}", bag > 1 ? "," : "", bag % 3 + 1, bag, 1000 * bag);
    return Json::map({{"status", status},
                      {"ts", getSvcTime() + wait},
                      {"data", fmt::format("{};{}", bags, states)},
                      {"price", fmt::format("50|13001|2|{}", offer)}});
  }
};

TEST_F(TreasureBowl, OpensABagAndSellsOneBlind) {
  ASSERT_TRUE(says("免费聚宝"));
  BuildingManager::gotoBuilding(BuildingType::JU_BAO_PEN);
  pass(1);
  tap("custom_tip_26");
  pass(0.2);
  // Kept from before the first tap, as the contents of the third bag are needed later to check
  // what was bought unseen.
  const Bowl before = todaysBowl();
  tap("img_BG1");
  pass(1.6);
  EXPECT_TRUE(part("img_BG1")["btn_select1"].shown() && part("img_BG1")["Image_115"].shown());
  EXPECT_EQ(text("lb_title"), "打开宝袋CD：09:59");

  tap("img_BG3");                                          // the next one has to wait, or he buys it unseen
  EXPECT_TRUE(part("img_itemDi_4") && !part("img_itemDi_5"));
  // The list counts from 0 and the pictures from 1, so bags[2] belongs to img_BG3.
  const Bowl::Bag blind = before.bags[2];
  const int64_t silver = getItemNum(SILVER), held = getItemNum(blind.item.id);
  tap("btn_buy");
  EXPECT_TRUE(says(fmt::format("确认消耗{}银币直接购买宝袋？", blind.price)));
  pass(0.2);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(SILVER), silver - blind.price);
  EXPECT_EQ(getItemNum(blind.item.id), held + blind.item.count);
  // One purchase ends the day: the title changes, and a later tap just says to come back tomorrow.
  EXPECT_EQ(text("lb_title"), "明天宝袋福利展示");
  pass(3);
  tap("img_BG3");
  EXPECT_TRUE(says("主公今日已购买，请您明日再来！"));
  DialogManager.closeAllDialog();
  pass(1.1);
  // The tip over the city goes too, though the wait for another bag is not what ended it.
  EXPECT_FALSE(says("免费聚宝"));
}

TEST_F(TreasureBowl, SaysWhatATapOnABagBrings) {
  // One state stands for each bag: a tap on 0 shows what may be inside, a tap on 1 offers to buy
  // it. A 2 at any bag, a last number above 0 in the price or status 2 closes the day for the
  // others as well. The wait of 4505 seconds reads 75:05, so minutes run past 60.
  struct {
    std::string_view states;
    int status;
    int64_t wait;
    int offer;
    const char *line, *tapped;                             // what a tap on the first bag leads to
  } const kCases[] = {{"0,0,0,0,0,0,0,0", 1, 4505, 0, "打开宝袋CD：75:05", "宝袋中可能有"},
                      {"1,0,0,0,0,0,0,0", 1, 4505, 0, "打开宝袋CD：75:05", "确认消耗1000银两购买一小时沙漏x1？"},
                      {"1,1,1,1,1,1,1,1", 1, 4505, 0, "聚宝盆每日限购一次", "确认消耗1000银两购买一小时沙漏x1？"},
                      {"0,2,0,0,0,0,0,0", 1, 0, 0, "聚宝盆每日限购一次", "主公今日已购买"},
                      {"0,0,0,0,0,0,0,0", 1, 0, 2, "聚宝盆每日限购一次", "主公今日已购买"},
                      {"0,0,0,0,0,0,0,0", 2, 4505, 0, "明天宝袋福利展示", "主公今日已购买"}};
  for (const auto& each : kCases) {
    SCOPED_TRACE(fmt::format("{} {} {}", each.states, each.status, each.offer));
    answer("getTreasureBowlInfo", ok(record(each.states, each.status, each.wait, each.offer)));
    showDialog("TreasureBowl");
    EXPECT_EQ(text("lb_title"), each.line);
    tap("img_BG1");
    EXPECT_TRUE(says(each.tapped));
    hostOf(Host::Info).closeAllDialog();
    DialogManager.closeAllDialog();
    pass(4);                                               // the toasts go
  }
  // The taps above led to previews, questions and messages, none of which may open or buy a bag.
  EXPECT_EQ(times("doDrawCard") + times("doBuyCard"), 0);
}

TEST_F(TreasureBowl, BeginsANewDayAtMidnight) {
  // Midnight of tomorrow's date is the next one to come. The clock stops 5 seconds short of it,
  // and the 9 seconds below cross it with the question still open.
  const int64_t midnight = Time::midnight(getSvcTime() + 86400);
  Time::advance(static_cast<double>(midnight - getSvcTime() - 5));
  showDialog("TreasureBowl");
  const int before = times("getTreasureBowlInfo");
  tap("btn_select2");
  ASSERT_TRUE(isShow("InfoWindow"));
  pass(9);
  EXPECT_FALSE(isShow("InfoWindow"));                      // asked about a bag of yesterday
  // The new day is fetched exactly once, not again with each tick after midnight.
  EXPECT_EQ(times("getTreasureBowlInfo"), before + 1);
  EXPECT_FALSE(part("btn_select2"));
}

TEST_F(TreasureBowl, SellsAYoungCityWhatItCanPay) {
  constexpr int kPalace = 6;                               // which allows the bowl
  asPlayer([](server::Player& player) {
    Json buildings = player.world["buildings"];
    buildings.set("10", kPalace);
    player.world.set("buildings", buildings);
    // Without a stored bowl the server has to fill a new one, now for a palace of level 6.
    player.world.remove("bowl");
  });
  showDialog("TreasureBowl");
  ASSERT_EQ(todaysBowl().bags.size(), 8);
  // A price above what a storehouse of this level holds could never be saved up for.
  for (const Bowl::Bag& bag : todaysBowl().bags) EXPECT_LE(bag.price, ConfigData::row("lv_store", kPalace)["store_coin"].whole()) << bag.item.id;
}

TEST_F(TreasureBowl, ExchangesResources) {
  showDialog("TreasureBowl");
  tap("btn_change");
  tap("btn_change_res");
  EXPECT_TRUE(part("btn_5"));
  tap("btn_chooser");
  // Tapping the chooser again closes the list without a choice.
  EXPECT_FALSE(isShow("ResTransactionTip"));
  tap("btn_change_res");
  tap("btn_2");                                            // food
  // The first character is a sign before the number and has to go before the text can be read as
  // one.
  const int64_t food = getItemNum(FOOD), wood = getItemNum(WOOD), cost = Json(text("lbl_cost").substr(1)).whole();
  ASSERT_GT(cost, 0);
  tap("btn_get_2");                                        // wood
  pass(0.3);
  EXPECT_EQ(getItemNum(FOOD), food - cost);
  // The page shows a shortened number, so the real gain is formatted the same way before
  // comparing.
  EXPECT_EQ(numberFormat(getItemNum(WOOD) - wood), part("get_2")["count"].text().substr(1));
  EXPECT_TRUE(says("资源兑换CD：01:30:00"));

  answer("getResTransactionInfo",
         ok(Json::map({{"ts", getSvcTime() + 100}, {"value", 1}}), Json::parse(R"([{"tid": 1, "ori_res_type": 1, "aim_res_type": 2}])")));
  // A lower lord has fewer resources to choose from: the second is there but no longer the third,
  // while the fifth was there above.
  changing(InfoType::PLAYER).set("ulevel", 109);
  showDialog("TreasureBowl");
  tap("btn_change");
  tap("btn_get_1");
  EXPECT_TRUE(says("资源兑换冷却中") && part("btn_get_1").node()->grey());
  tap("btn_change_res");
  EXPECT_TRUE(part("btn_2") && !part("btn_3"));
  // Still the exchange from above: a grey button answers a tap with the reason but sends nothing.
  EXPECT_EQ(times("doResTransactionInfo"), 1);
  Time::advance(100);
  pass(1);
  EXPECT_FALSE(part("btn_get_1").node()->grey()) << "he may exchange again";
}

TEST_F(TreasureBowl, PacksBalesOncePaid) {
  showDialog("TreasureBowl");
  tap("btn_packet");
  pass(0.2);
  tap("pnl_pwood");
  pass(1.5);
  // Read after the bale is picked and before it is packed, so that the wood paid and the 2
  // hourglasses gained belong to one packing.
  const int64_t wood = getItemNum(WOOD), hourglasses = getItemNum(13001);
  EXPECT_TRUE(says("50K/2840K"));
  tap("btn_packet1");
  pass(0.1);
  EXPECT_EQ(getItemNum(WOOD), wood - 50'000);
  EXPECT_EQ(getItemNum(13001), hourglasses + 2);
  pass(3);
  const int64_t gold = getItemNum(GOLD);
  EXPECT_EQ(text("lbl_gold_num"), "20");                   // of the next one
  tap("btn_packet1");
  pass(0.1);
  // The bale is already paid, so closing in the middle of the animation must neither undo the
  // price nor leave the screen blocked.
  DialogManager.closeAllDialog();                          // while the reward flies
  tap("building_10");                                      // nothing holds touches back
  EXPECT_TRUE(part("btn_in"));
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  showDialog("TreasureBowl");
  tap("btn_packet");
  pass(0.1);
  tap("pnl_pwood");
  // The price rises with the bales packed: the second cost 20, the next one costs 120.
  EXPECT_EQ(text("lbl_gold_num"), "120");
}

}  // namespace
