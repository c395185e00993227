// Fairs: goods that cost less with each purchase, and the hero whom their tokens bring.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "tests/activities/activity_stage.h"

namespace {

// Buys goods at fairs, hires a hero with the tokens sold there and renews the goods. Most tests
// open page 111 or 196, tap a good's button and confirm through accept(), then compare gold,
// tokens and words with what they were before. Where counts or times matter, a reply to
// getAct111Info is laid down before the page is opened, since the page reads it on entering. Two
// tests concern the server's side: the tokens that remain after days have passed, and the goods
// offered once the hero has been hired.
constexpr int kToken = 18003, kHero = 2000013;

class Fair : public ActivityStage {
 protected:
  void accept() {
    tap("btn_yes");
    pass(0.3);
  }
};

TEST_F(Fair, TheSeventhTokenBringsItsHero) {
  enter(111);
  EXPECT_TRUE(cell("pnl_reward", 5)["lbl_has_buy"].shown());
  // He holds six tokens at first, so hiring is refused. The purchase below makes it seven.
  tap("btn_employ");
  EXPECT_TRUE(says("信物不足，集齐7个信物即可招募武将"));
  tap("btn1");

  const int64_t gold = getItemNum(GOLD);
  tap(cell("pnl_reward", 1)["btn_buy"]);
  EXPECT_TRUE(says("是否花费540元宝购买故人信物x1"));
  accept();
  EXPECT_EQ(getItemNum(GOLD), gold - 540);
  EXPECT_EQ(text("lbl_count_hero"), "7");
  EXPECT_TRUE(cell("pnl_reward", 1)["lbl_has_buy"].shown());
  // Buying the first good changes the discount shown on the second one too.
  EXPECT_EQ(cell("pnl_reward", 2)["lbl_discount"].text(), "80%");

  tap("btn_employ");
  pass(0.3);
  // Hiring takes all seven tokens.
  EXPECT_EQ(getItemNum(kToken), 0);
  EXPECT_TRUE(HeroOperate::getHeroByHid(kHero));
  EXPECT_TRUE(part("img_hasEmployed").shown());
}

TEST_F(Fair, TakesTheTokensThatAreLeft) {
  constexpr double kDay = 86400;
  keepPeace();
  EXPECT_GT(getItemNum(kToken), 0);
  // The days pass one at a time with two seconds after each, so that what a new day sets off can
  // run before the next.
  for (int day = 1; day <= 5; ++day) {
    Time::advance(kDay);
    pass(2);
  }
  EXPECT_EQ(getItemNum(kToken), 0);
}

TEST_F(Fair, SellsNoTokensOfAHeroWhoCameBefore) {
  std::string told;
  asPlayer([&told](server::Player& player) {
    player.world.set("fairHeroHired", 1);
    player.world.remove("fairsNow");                       // it is another fair
    told = (*server::Command::find("getAct111Info"))(player, {}).write();
  });
  // The first search proves that goods were offered at all. Without it an empty reply would pass
  // as one without tokens.
  EXPECT_TRUE(told.find("11017|5|") != std::string::npos && told.find("18003") == std::string::npos) << told;
}

TEST_F(Fair, IsRenewedForFreeAndThenForGold) {
  enter(111);
  for (const char* left : {"1/4", "0/4"}) {
    tap("btn_update");
    pass(0.3);
    EXPECT_TRUE(says(left));
  }
  // Just the beginning of the time is compared, so the moments that pass in the test don't matter.
  EXPECT_TRUE(says("刷新次数恢复: 01:4"));
  const int64_t gold = getItemNum(GOLD);
  tap("btn_update");
  EXPECT_TRUE(says("是否花费10元宝立刻刷新"));
  accept();
  EXPECT_EQ(getItemNum(GOLD), gold - 10);

  const auto renewals = [this](const std::string& free, int paid) {
    answer("getAct111Info", ok(Json::map({{"refresh", Json::map({{"avalue", free}})}, {"gold_refresh_count", paid}})));
  };
  // The number is how many renewals have been paid for already. After 4 the next costs 18, at 45
  // and at 49 it is 100, and at 50 no more can be bought.
  const std::pair<int, const char*> kPrices[] = {{4, "18元宝"}, {45, "100元宝"}, {49, "100元宝"}, {50, "元宝刷新次数已达上限"}};
  for (const auto& [paid, words] : kPrices) {
    renewals("0|0", paid);
    enter(111);
    tap("btn_update");
    EXPECT_TRUE(says(words)) << paid;
    // Closed so that the next round opens a new page with its own count.
    DialogManager.closeAllDialog();
  }

  // None is free now, and the next is due in five seconds. The later reply is laid down after the
  // page has opened, so 1/4 can appear only if the page asks again by itself.
  renewals(fmt::format("0|{}", getSvcTime() + 5), 0);
  enter(111);
  renewals("1|0", 0);
  pass(6);                                                 // the time for one more has come
  EXPECT_TRUE(says("1/4"));
}

TEST_F(Fair, SellsTreasuresByTheirNames) {
  enter(196);
  EXPECT_TRUE(says("昆仑镜") && says("今日购买次数剩余：10"));
  EXPECT_FALSE(part("btn_employ").shown());
  tap(cell("pnl_reward", 2)["btn_buy"]);
  EXPECT_TRUE(says("是否花费1200元宝购买昆仑镜x1"));
  accept();
  EXPECT_TRUE(says("今日购买次数剩余：9"));
  tap("img_reward");
  EXPECT_TRUE(isShow("SeasonTreasureTip"));
  // Closed here, or the check on page 111 would find the old tip.
  TipManager.closeAllDialog();
  enter(111);
  tap("img_reward");
  EXPECT_FALSE(isShow("SeasonTreasureTip"));
}

}  // namespace
