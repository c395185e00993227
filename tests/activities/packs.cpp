// Packs for real money.
#include "engine/host/system.h"
#include "engine/host/window.h"
#include "engine/time.h"
#include "engine/ui/page_view.h"
#include "game/core/events.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/native.h"
#include "game/platform/platform.h"
#include "tests/stage.h"

namespace {

class PacksTest : public Stage {
 protected:
  void SetUp() override { enterCity(); }
  void enter(int pack) {
    showDialog("ActivityList", 1004, pack);
    pass(0.5);
  }
};

TEST_F(PacksTest, SayHowTheyCanBeBought) {
  const struct {
    int pack;
    const char *name, *words;
    bool isOnSale;
  } kCases[] = {{1, "新手升级", "剩余购买次数：2/3", true},
                {4, "粮食礼包", "后可再次购买", false},
                {5, "绿甲礼包", "该礼包已售完", false},
                {2, "武将经验", "剩余购买次数：5/5", true}};
  for (const auto& [pack, name, words, isOnSale] : kCases) {
    enter(pack);
    EXPECT_EQ(text("lbl_giftName"), name);
    EXPECT_TRUE(says(words));
    EXPECT_EQ(part("pnl_buy").shown(), isOnSale) << name;
  }
  pass(7);
  EXPECT_EQ(text("lbl_giftName"), "武将经验");                 // he came for that one: it stays
  drag("pv_gifts", {200, 0});
  pass(0.3);
  EXPECT_EQ(text("lbl_giftName"), "新手升级");                 // until a finger turns it; then they run by as slowly as ever
  pass(5);
  EXPECT_EQ(text("lbl_giftName"), "武将经验");

  answer("getAct1004Info",
         ok(Json::map({{"cfg", Json::array({Json::map(
                                   {{"type", 201}, {"sell_gold", int64_t{1} << 60}, {"buy_num_limit", 1}, {"end_ts", getSvcTime() + 3}})})}})));
  enter(0);
  EXPECT_TRUE(part("pnl_buy").shown());
  tap("btn_buy");                                          // whatever it costs
  pass(4);
  EXPECT_TRUE(says("已超过购买截止日期"));
  EXPECT_FALSE(part("pnl_buy").shown());

  answer("getAct1004Info", ok(Json::map({{"cfg", Json::array()}})));
  enter(0);
  EXPECT_TRUE(says("礼包已全部售完"));
}

TEST_F(PacksTest, LeadFromTheShopToTheirPageOnEachDay) {
  keepPeace();
  int days = 0;
  for (int day = 0; day < 8; ++day) {
    showDialog("Shop");
    pass(0.5);
    while (part("SystemBroadcast")) tap("SystemBroadcast"), pass(0.1);                // an announcement, run over the packs
    if (part("pv_gifts")) {
      if (++days == 1) drag("pv_gifts", {-200, 0}), pass(1.2);
      const Widget pack = cell("pv_gifts", part("pv_gifts").as<PageView>()->page())["btn_buy"];
      const std::string price = pack.text();
      tap(pack);
      pass(0.5);
      EXPECT_TRUE(isShow("Activity1004")) << day;
      EXPECT_EQ(text("btn_buy"), price) << "what he has seen";
    }
    DialogManager.closeAllDialog();
    Time::advance(86400);
    pass(2);
    DialogManager.closeAllDialog();
  }
  EXPECT_GT(days, 0);
}

TEST_F(PacksTest, EndAtMidnightHoweverOftenHeReturns) {
  for (int visit = 0; visit < 2; ++visit) {
    int64_t end = 0;
    ask(session(), Request("getAct1004Info"), [&end](const Reply& reply) { end = reply.el(2)["cfg"].el(1)["end_ts"].whole(); });
    pass(0.1);
    EXPECT_GT(end, getSvcTime());
    EXPECT_EQ(end, Time::midnight(end));
    Time::advance(1000);
    enterCity("rich");
  }
}

TEST_F(PacksTest, CloseOnceOneIsPaidWhateverThePublisherCallsTheOrder) {
  const Json prices = Platform::callNativeSelfFunc("getPriceInfo");
  machine().kind = "android";
  machine().operations["getPriceInfo"] = [prices](const Json&) { return prices; };
  machine().operations["PlatformGetName"] = [](const Json&) { return "sdk"; };
  setBridge(standIn);
  Platform::init();
  int64_t code = 510;
  for (const auto& [order, isPaid, confirmed] : {std::tuple{"cancel", false, 0}, {"success|777_99", true, 0}, {"success|513_99", true, 1}}) {
    answer("getAct1004TradeCode", ok(++code));
    machine().operations["PlatformPay"] = [order](const Json&) { return order; };
    enter(1);
    tap("btn_buy");
    pass(0.5);
    EXPECT_EQ(isShow("Activity1004"), !isPaid) << order;
    EXPECT_EQ(says("支付成功"), isPaid) << order;
    EXPECT_EQ(times("doPayPreSucceed"), confirmed) << order;
    if (isPaid) tap("btn1");
    DialogManager.closeAllDialog();
  }
  setBridge(nullptr);
}

TEST_F(PacksTest, RunByUntilOneIsOrdered) {
  enter(0);
  pass(3.5);
  EXPECT_EQ(text("lbl_giftName"), "武将经验");
  for (const char* const about : {"pv_gifts", "list_reward"}) {
    hostEvents().mouse = part(about).node()->toWorld({9, 9});
    pass(9);
    EXPECT_EQ(text("lbl_giftName"), "武将经验") << "not while the mouse rests there";
  }
  hostEvents().mouse.reset();
  press("lbl_giftName");
  pass(9);
  EXPECT_EQ(text("lbl_giftName"), "武将经验") << "nor a finger";
  lift();
  pass(2.7);
  EXPECT_EQ(text("lbl_giftName"), "建设加速");
  answer("getAct1004TradeCode", Json::array({1, 512}));
  tap("btn_buy");
  EXPECT_EQ(times("getAct1004TradeCode"), 0);              // he may have meant the one before
  pass(1);
  tap("btn_buy");
  pass(0.5);
  EXPECT_EQ(sent("getAct1004TradeCode").el(2), Json(3000));
  EXPECT_EQ(sent("getAct1004TradeCode").el(4), Json(217));
  EXPECT_TRUE(says("无法支付"));                               // on a desktop
  DialogManager.closeAllDialog();                          // the publisher takes his time
  for (const int tradeCode : {511, 512}) EventCenter::dispatchEvent(EventName::PAY_SUCCESS, Json::map({{"cpid", tradeCode}}));
  pass(0.5);
  EXPECT_EQ(sent("doPayPreSucceed"), Json::array({512}));
  EXPECT_EQ(times("doPayPreSucceed"), 1);
}

}  // namespace
