// The VIP panel with the page where gold is bought, and the ways that lead there.
#include "game/player/vip.h"

#include "engine/ui/page_view.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/platform/user.h"
#include "game/shop/price_list.h"
#include "game/shop/vip_growth.h"
#include "tests/stage.h"

namespace {

class VipTest : public Stage {};

TEST_F(VipTest, ExperienceFillsOneLevelAfterTheOther) {
  enterCity();
  // Each stage gives level, start, end, the level's full mark and seconds. Growth is cut at the
  // full marks: 100 to 600 passes 130, 260 and 560 in half a second each and spends a whole one on
  // the stretch up to 600. The top level has no next mark, so its full is 0.
  const struct {
    int64_t before, after;
    std::vector<VipStage> stages;
  } kCases[] = {{0, 65, {{0, 0, 65, 130, 1}}},
                {100, 600, {{0, 100, 130, 130, 0.5}, {1, 130, 260, 260, 0.5}, {2, 260, 560, 560, 0.5}, {3, 560, 600, 1200, 1}}},
                {1899999, 2000000, {{13, 1899999, 1900000, 1900000, 0.5}, {14, 1900000, 2000000, 0, 1}}}};
  for (const auto& [before, after, stages] : kCases) EXPECT_EQ(vipGrowth(before, after), stages) << before;
}

TEST_F(VipTest, ExperienceRaisesTheLevelAndShowsTheWayThere) {
  enterCity("beginner");
  ASSERT_EQ(Uinfo::getUserVip(), 0);
  showDialog("VIP");
  EXPECT_TRUE(says("再充值130元宝可升级为VIP1"));
  EXPECT_FALSE(part("pnl_vip_gift").shown());
  DialogManager.closeAllDialog();
  showDialog("Cdkey");
  part("edit_code").text("NOBLE");
  tap("btn_use");
  // The 300 of experience pass two full marks, 130 and 260. After half a second the display still
  // stands at level 0, after 1.3 at level 1; longer waits would miss these steps.
  pass(0.5);
  EXPECT_EQ(text("lbl_lv_cur"), "v0");
  pass(0.8);
  EXPECT_EQ(text("lbl_lv_cur"), "v1");
  pass(3);
  EXPECT_EQ(text("lbl_lv_cur"), "v2");
  EXPECT_EQ(text("lbl_vip_exp"), "300/560");
  EXPECT_EQ(Uinfo::getUserVip(), 2);
  EXPECT_EQ(text("lbl_vip_lv_pri"), "VIP2 特权");
  tap("btn_next");
  EXPECT_TRUE(says("副本扫荡"));
  tap("btn_last"), tap("btn_last"), tap("btn_last");
  EXPECT_EQ(text("lbl_vip_lv_pri"), "VIP0 特权");
}

TEST_F(VipTest, WhoLacksGoldIsLedToItWithHisWish) {
  enterCity("beginner");
  // Both answers are set before the way to the gold begins, since it asks for them. The text of
  // the refusal is shown to the player.
  answer("getPayNavigationId", ok(77));
  answer("doForwardShopByNavigation", refuse("主公可购买自动建造"));
  remedy({GOLD}, {.screen = UI_TYPE::HERO, .way = WAY_TYPE::HERO_WASH});
  pass(0.5);
  tap("btn1");
  pass(0.4);
  EXPECT_EQ(sent("doForwardShopByNavigation"), Json::array({77}));
  EXPECT_TRUE(says("主公可购买自动建造"));
  EXPECT_TRUE(says("月卡:每天可领取100元宝,持续30天"));
  EXPECT_FALSE(part("btn_next"));                          // of his privileges, which don't lie below
  EXPECT_EQ(cell("scr_list", 1)["txt_item_des"].text(), "月卡");
  EXPECT_EQ(cell("scr_list", 2)["txt_hb_num"].text(), "￥10");
  tap(cell("scr_list", 6)["btn_buy"]);
  pass(0.2);
  const Json order = sent("getTradeCode");
  // The third argument is left out of the comparison. The fifth is the 77 fetched before, so the
  // order still carries the way that led here.
  EXPECT_EQ(Json::array({order.el(1), order.el(2), order.el(4), order.el(5)}), Json::array({"local|0", 50000, 1, 77}));
  EXPECT_TRUE(says("local 类型的服务器无法支付"));
  DialogManager.closeAllDialog();
  openCharge();
  pass(1);
  EXPECT_EQ(times("doForwardShopByNavigation"), 1);
}

TEST_F(VipTest, APackBoughtOnTheWayKeepsWhoWaits) {
  enterCity();
  int told = 0;
  // The one who waits belongs to the VIP panel, so closing the Shop that was opened from it
  // mustn't call back yet. The callback refers to a local, hence VIP is closed before the test
  // ends.
  showDialog("VIP", 0, "", [&] { ++told; });
  pass(0.5);
  tap("btn_buy_gift");
  pass(0.5);
  tap(cell("lv_list", 1)["btn_buy"]);
  tap("btn_yes");
  pass(0.5);
  DialogManager.closeDialogByName("Shop");
  EXPECT_EQ(told, 0);
  DialogManager.closeDialogByName("VIP");
  EXPECT_EQ(told, 1);
}

TEST_F(VipTest, PricesReadAsTheHostWritesThem) {
  const auto prices = [](const char* list) {
    machine().operations["getPriceInfo"] = [list](const Json&) { return Json(list); };
    return PriceList();
  };
  const Json pack = Json::map({{"type", 101}, {"sell_gold", 600}, {"max_gold", 1500}});
  EXPECT_EQ(prices(R"({"tag": "%d元"})").text(6), "6元");
  // A tag with such marks isn't used as a format; the bare number remains.
  EXPECT_EQ(prices(R"({"tag": "%s%n$"})").text(6), "6");
  // The full price is a tenth of max_gold, 150 for 1500; the ratio would make it 15. In a list of
  // prices the second number has to equal the pack's type: 101 finds 42, 102 finds nothing.
  EXPECT_EQ(prices(R"({"gift": {"type": 2, "ratio": "0.01"}})").pack(pack)->full, 150);
  EXPECT_EQ(prices(R"({"gift": {"type": 1, "price": [[42, 101, 420, 180]]}})").pack(pack)->money, 42);
  EXPECT_FALSE(prices(R"({"gift": {"type": 1, "price": [[42, 102, 420, 180]]}})").pack(pack));
  EXPECT_TRUE(prices("").gold().empty());
}

TEST_F(VipTest, PacksCostAndHoldWhatTheirBadgesPromise) {
  constexpr int kGold = 10;                                // for a yuan
  // Adds up shop prices, gold counting 1 each. One item without a price makes the whole 0, and the
  // caller then skips the comparison with max_gold, as the sum would fall short.
  const auto worth = [](const Json& reward) {              // 0 with something that no shop sells
    int64_t all = 0;
    for (const Item& item : getRewardTable(reward)) {
      const int64_t price = item.id == GOLD ? 1 : ConfigData::find("shop", item.id, 1)["price"].whole();
      if (price == 0) return int64_t{0};
      all += item.count * price;
    }
    return all;
  };
  const server::Player lord{1, "rich"};
  for (const Json& pack : lord.data("getAct1004Info")["cfg"]) {
    const auto price = PriceList().pack(pack);
    EXPECT_TRUE(price && pack["sell_gold"].whole() == price->money * kGold && pack["max_gold"].whole() == price->full * kGold) << pack.write();
    if (const int64_t held = worth(pack["reward"])) EXPECT_EQ(held, pack["max_gold"].whole()) << pack.write();
  }
}

TEST_F(VipTest, APartnerIsShownWhoAsks) {
  std::string opened;
  // The comma notes the address and then returns a function that reports success, so nothing is
  // really opened.
  machine().open = [&](const std::string& address) { return opened = address, [] { return true; }; };
  setenv("KELVORA_OFFERS", "file:///etc/passwd", 1);
  enterCity();
  EXPECT_FALSE(says("充值优惠"));
  setenv("KELVORA_OFFERS", "https://offers", 1);
  pass(1.1);
  tap(cell("city_side", 3)["btn"]);
  EXPECT_EQ(opened, fmt::format("https://offers?serv_id={}&usr_name={}", User::serverId(), User::uid));
  // The environment belongs to the process and not to the Stage, so later tests would still see
  // the offer.
  unsetenv("KELVORA_OFFERS");
}

TEST_F(VipTest, PacksRunByAboveTheShop) {
  enterCity();
  openShop(Shelf::OFFERS);
  pass(0.5);
  const auto page = [this] { return part("pv_gifts").as<PageView>()->page(); };
  EXPECT_EQ(cell("pv_gifts", 1)["lbl_account"].text(), "-77%");
  EXPECT_EQ(cell("pv_gifts", 1)["btn_buy"].text(), "￥30");
  EXPECT_EQ(page(), 1);
  pass(6.5);
  EXPECT_EQ(page(), 2);
  // 49 to the side doesn't turn the page and 60 does, so the threshold lies between.
  drag("pv_gifts", {-49, 0});
  pass(1);
  EXPECT_EQ(page(), 2);
  drag("pv_gifts", {-60, 0});
  pass(1);
  EXPECT_EQ(page(), 3);
  pass(6);
  EXPECT_EQ(page(), 1) << "after the last one";
  tap(cell("pnl_redpoints", 3));
  pass(1);
  EXPECT_EQ(page(), 3);
}

}  // namespace
