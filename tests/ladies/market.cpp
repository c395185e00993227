// The market and what lies behind it: visits, the palace, the shop and gifts.
#include "game/ladies/market.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/female_hero_operate.h"
#include "tests/stage.h"

namespace {

class LadiesMarket : public Stage {
 protected:
  void SetUp() override {
    dice().seed(1);                                        // whom he meets is left to chance
    enterCity();
  }

  void open(const char* dialog) {
    showDialog(dialog);
    pass(0.3);
  }
  void press(const char* button, double seconds = 0.5) { tap(button), pass(seconds); }
};

Json marketWith(int64_t finds, int64_t free) {
  std::string reward;
  for (int64_t find = 1; find <= finds; ++find) reward += fmt::format("{}4001|{}", find > 1 ? "," : "", find);
  return Json::map({{"cur_count", free},
                    {"max_count", 12},
                    {"last_update_ts", getSvcTime()},
                    {"add_cd_ts", 1800},
                    {"cur_point", 12},
                    {"visit_cell_gold", 20},
                    {"reward", reward},
                    {"inner_open_progress", 1234},
                    {"inner_open_status", 1}});
}

TEST_F(LadiesMarket, OffersAsManyVisitsAsHeCanCarryFinds) {
  const struct {
    int64_t finds, free;
    const char* button;
    const char* offer;
    const char* price;
    const char* asked;                                     // first of all
  } kCases[] = {{5, 3, "btn_visit_free", "起驾轿 3/12", "", "doMarketVisitByCount"},
                {5, 12, "btn_visit_free", "起驾轿 12/12", "", "getMarketReward"},
                {5, 0, "btn_visit_multi", "私访9次", "180", "doMarketVisitByCount"},
                {4, 0, "btn_visit_multi", "私访10次", "200", "是否花费200元宝私访10次"},
                {14, 0, "btn_visit_multi", "私访14次", "280", "是否花费280元宝私访14次"},
                {14, 0, "btn_visit_one", "私访1次", "20", "getMarketReward"}};
  std::string asked;
  for (const char* command : {"doMarketVisitByCount", "getMarketReward"})
    answer(command, [&asked, command](const Json&) { return asked = command, Json::array({0, "稍后再试"}); });
  for (const auto& [finds, free, button, offer, price, first] : kCases) {
    asked = "";
    answer("getAllMarketInfo", ok(marketWith(finds, free), Json::array({Json::map({{"point", 1}})})));
    open("ModMarket");
    EXPECT_TRUE(says(offer) && says(price) && says("12.34%")) << offer;
    press(button);
    EXPECT_TRUE(asked == first || says(first)) << offer << ": " << asked;
    hostOf(Host::Info).closeAllDialog();
    DialogManager.closeAllDialog();
  }
}

TEST_F(LadiesMarket, LeadsFromPlaceToPlaceUpToThePalace) {
  open("ModMarket");
  EXPECT_TRUE(says("13/14") && says("98%"));
  press("img_p_12");
  EXPECT_TRUE(part("info_tip").node()->covers(cell("img", 7).node()->toWorld({0, 0})));      // the last thing that can be found there
  const int64_t gifts = getItemNum(4011);
  press("btn_getReward");
  EXPECT_EQ(getItemNum(4011), gifts + 2);
  EXPECT_FALSE(part("pnl_reward").shown());
  press("img_palace_icon");
  EXPECT_TRUE(says("皇宫内院暂未开启"));

  const auto walk = [](int64_t from, int64_t to, const char* finds, int64_t status) {
    return Json::map({{"ori_point", from}, {"next_point", to}, {"reward", finds}, {"inner_progress", 9800 + 100 * status}, {"inner_status", status}});
  };
  Json last = market().row;
  for (const auto& [field, value] : {std::pair<const char*, Json>{"cur_count", 0},
                                     {"cur_point", 1},
                                     {"reward", "4001|1,4011|1"},
                                     {"inner_open_progress", 10000},
                                     {"inner_open_status", 2}})
    last.set(field, value);
  answer("doMarketVisitByCount", ok(last, Json::array({walk(12, 22, "4001|1", 1), walk(22, 1, "4001|1,4011|1", 2)}), Json(), "4021|3"));
  tap("btn_visit_free");
  pass(0.15);
  EXPECT_EQ(sent("doMarketVisitByCount"), Json::array({1, 4}));
  EXPECT_TRUE(part("img_p_22")["img_select"].shown());     // he is on his way
  tap("btn_visit_free");
  pass(1);
  EXPECT_EQ(times("doMarketVisitByCount"), 1);
  EXPECT_TRUE(part("img_p_1")["img_select"].shown() && part("img_p_22").shown());          // he knows it from now on
  EXPECT_EQ(text("lbl_count"), "2/14");
  EXPECT_TRUE(cell("list_reward", 3));                     // with what was found besides
  EXPECT_TRUE(isPalaceNew());
  press("img_palace_icon");
  EXPECT_TRUE(isShow("PalaceCourtyard"));
  EXPECT_FALSE(isPalaceNew());
  answer("getAllMarketInfo", ok(last, Json::array({Json::map({{"point", 11}})})));
  open("ModMarket");
  EXPECT_TRUE(part("img_p_1") && part("img_p_11") && !part("img_p_22")) << "the server has forgotten that one";
}

TEST_F(LadiesMarket, CallsHimWhenAllVisitsAreFreeOrSomebodyHeSoughtHasCome) {
  constexpr int kSought = 8;
  EXPECT_FALSE(says("免费私访"));
  asPlayer([](server::Player& player) {
    player.set("getAllMarketInfo", "cur_count", 12);
    player.set("getAllMarketInfo", "inner_open_status", 2);
    player.set("getMarketInnerInfo", "next_update_ts", player.now());      // others receive from now on
  });
  passLong(1900);                                          // until he asks again
  EXPECT_TRUE(says("免费私访"));                               // over the market
  FemaleHeroOperate::jumpToPalaceGarthAfterForceGet(session(), kSought);
  pass(0.2);
  press("btn_yes");
  press("btn1");
  EXPECT_TRUE(isShow("ModMarket") && isShow("PalaceCourtyard"));
  EXPECT_EQ(cell("list_primary", 1)["name"].text(), "商青鸾");
}

TEST_F(LadiesMarket, TakesGoldWhereNoVisitIsFree) {
  asPlayer([](server::Player& player) {
    player.set("getAllMarketInfo", "cur_count", 0);
    player.set("getAllMarketInfo", "reward", "");
  });
  open("ModMarket");
  const int64_t gold = getItemNum(GOLD);
  press("btn_visit_one", 1);
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  EXPECT_EQ(text("lbl_count"), "1/14");
  passLong(1900);
  EXPECT_TRUE(part("btn_visit_free").shown());             // half an hour later
}

TEST_F(LadiesMarket, SendsHimToLadiesWhoReceiveForGold) {
  asPlayer([](server::Player& player) { player.set("getAllMarketInfo", "inner_open_status", 2); });
  open("PalaceCourtyard");
  EXPECT_TRUE(says("下批主要女将：冷归雪，商青鸾"));
  tap(cell("list_primary", 2)), pass(0.2);
  const int64_t gold = getItemNum(GOLD);
  press("btn_visit");
  EXPECT_TRUE(says("是否花费400元宝觐见一次？"));
  press("btn_yes", 2.5);
  EXPECT_EQ(sent("doMarketInnerInfoVisit"), Json::array({7}));
  EXPECT_EQ(getItemNum(GOLD), gold - 400);
  EXPECT_FALSE(isShow("PalaceCourtyard"));
  constexpr int kOther = 6;                                // not she who receives him
  answer("doMarketInnerInfoVisit", ok(400, Json::array({Json::map({{"itemid", LADY_CARD}, {"count", Json::map({{"fhid", kOther}})}})})));
  press("btn_visit_again");
  press("btn_yes", 2.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 800);
  EXPECT_TRUE(isShow("GetNewFemaleHero") && part("btn_go").shown());
  press("btn_go", 1);
  press("btn_close");
  EXPECT_FALSE(isShow("GetPalaceReward"));
}

// She stands in the way until the player has seen her.
TEST_F(LadiesMarket, StopsForEachLadyWhomHeMeets) {
  constexpr int kNew = 6;
  const Json finds = Json::array({fmt::format("250|{}", kNew), fmt::format("250|{0},250|{0}", kNew), "4001|1"});
  Json steps = Json::array(), last = marketWith(0, 0);
  for (const Json& each : finds)
    steps.add(Json::map({{"ori_point", 1}, {"next_point", 11}, {"reward", each}, {"inner_progress", 100}, {"inner_status", 1}}));
  last.set("reward", "4001|1");
  answer("getAllMarketInfo", ok(marketWith(0, 3), Json::array()));
  answer("doMarketVisitByCount", ok(last, steps));
  open("ModMarket");
  press("btn_visit_free", 1);
  EXPECT_TRUE(isShow("GetNewFemaleHero") && part("btn_go").shown());       // nobody whom he knows
  press("btn_go", 1);
  EXPECT_TRUE(isShow("GetNewFemaleHero") && part("lbl_tip_1").shown());    // again her: tokens this time
  press("pnl_back", 1.5);
  EXPECT_FALSE(isShow("GetNewFemaleHero"));
  EXPECT_TRUE(part("btn_visit_one").shown());
}

TEST_F(LadiesMarket, SellsTokensOnceAndBringsOthersForGold) {
  open("FemaleShop");
  const int64_t gold = getItemNum(GOLD), tokens = FemaleHeroOperate::getPieceNum(3007);
  tap(cell("list", 1)["btn_buy"]), pass(0.3);
  EXPECT_TRUE(says("是否花费200元宝兑换5个"));
  press("btn_yes");
  EXPECT_EQ(getItemNum(GOLD), gold - 200);
  EXPECT_EQ(FemaleHeroOperate::getPieceNum(3007), tokens + 5);
  EXPECT_TRUE(cell("list", 1)["sold"].shown());
  for (const int64_t price : {50, 100}) {
    press("btn_refresh_infos");
    EXPECT_TRUE(says(fmt::format("{}元宝", price)) && says(fmt::format("当天第{}次刷新", price / 50)));
    press("btn_yes");
  }
  EXPECT_EQ(getItemNum(GOLD), gold - 350);
  answer("refreshFemaleShop", ok(1002, 7, 400));           // others had come by themselves
  press("btn_refresh_infos");
  press("btn_yes");
  EXPECT_EQ(getItemNum(GOLD), gold - 350);
  EXPECT_EQ(text("lbl_refresh"), "400");

  DialogManager.closeAllDialog();
  answer("getFemaleShopInfo", refuse("稍后再试"));
  open("FemaleShop");
  press("btn_refresh_infos");                              // nobody knows the price
  EXPECT_FALSE(says("刷新商店吗"));
}

TEST_F(LadiesMarket, MakesHerFonderOfHerHeroByGifts) {
  const Json before = FemaleHeroOperate::getFemaleHeroInfoById(13);
  const int64_t gold = getItemNum(GOLD), held = getItemNum(4001);
  showDialog("BuyKeepsake", before);
  EXPECT_TRUE(says("使用") && part("btn_use").shown());
  press("btn_more10");
  press("btn_use", 1);
  EXPECT_EQ(getItemNum(4001), held - 11);
  EXPECT_EQ(getItemNum(GOLD), gold);
  const Json after = FemaleHeroOperate::getFemaleHeroInfoById(13);
  EXPECT_TRUE(after["fh_flv"].whole() > before["fh_flv"].whole() || after["fh_flv_exp"].whole() > before["fh_flv_exp"].whole());
  EXPECT_EQ(text("lbl_count"), "1");

  tap(cell("list_item", 3)), pass(0.2);                    // he has none of these
  const int64_t price = ConfigData::row("shop", 4003, 1)["price"].whole();
  EXPECT_EQ(text("lbl_use_gold"), std::to_string(price));
  press("btn_more");
  press("btn_use");
  EXPECT_TRUE(says(fmt::format("需要额外花费{}元宝进行购买", 2 * price)));
  press("btn_yes", 1);
  EXPECT_EQ(getItemNum(GOLD), gold - 2 * price);
  answer("addFemaleHeroFriendShipByItem", ok());           // she needed none of them any more
  press("btn_more");
  press("btn_use");
  press("btn_yes", 1);
  EXPECT_EQ(getItemNum(GOLD), gold - 2 * price);
}

}  // namespace
