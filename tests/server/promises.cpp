// Promises of the shop and of the ladies' chambers that are only kept later, or must not be kept twice.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/commands/ladies/ladies.h"
#include "server/mail.h"
#include "server/purse.h"
#include "tests/server/asking.h"

namespace {

constexpr int64_t kDay = 86400, kLady = 12, kGift = 4021;   // she paints

struct PromiseTest : AskingStage {
  Json as(const std::function<void(server::Player&)>& change) {
    server.answer("test", [change](server::Player& player, const Json&) {
      change(player);
      return ok();
    });
    return ask("test");
  }
  Json offer(int64_t id) { return rows::find(ask("getVipShopInfo").el(2), "id", id); }
};

TEST_F(PromiseTest, TheVipShelfRenewsItselfAndGrowsWithTheLord) {
  constexpr int64_t kPermit = 300 + VIPFUNC::EQUIP_MODEL_BACK, kHeldPermit = 300 + VIPFUNC::FOOT, kDrill = 200;
  EXPECT_FALSE(offer(kHeldPermit));
  EXPECT_EQ(ask("buyVipShopItemGold", kPermit, 2).el(1), Json(0));
  EXPECT_EQ(ask("buyVipShopItemGold", kPermit, 1).el(1), Json(1));
  EXPECT_EQ(ask("buyVipShopItemGold", kPermit, 1).el(1), Json(0));           // he has it for good
  EXPECT_EQ(offer(SILVER)["vip_buy"], Json(6));
  Time::advance(kDay);
  EXPECT_EQ(offer(SILVER)["vip_buy"].whole(), 0);
  logIn("ally");                                           // who first looks at it on his second day
  Time::advance(kDay);
  EXPECT_EQ(offer(SILVER)["vip_buy"].whole(), 0);

  logIn("beginner");
  const Json before = offer(SILVER);
  EXPECT_TRUE(before && !offer(kDrill));
  as([](server::Player& player) {
    player.set("getPlayerInfo", "ulevel", 20);
    player.world.set("buildings", Json::map({{"10", 12}}));
  });
  EXPECT_TRUE(offer(kDrill));
  EXPECT_GT(offer(SILVER)["count"].whole(), before["count"].whole());
  as([](server::Player& player) {                          // and nobody grows out of it
    player.set("getPlayerInfo", "ulevel", int{UserConfig::MAX_LEVEL} - 1);
    give(player, fmt::format("{}|{}", int{LORD_EXP}, 1'000'000'000'000));
    EXPECT_EQ(player.data("getPlayerInfo")["ulevel"].whole(), UserConfig::MAX_LEVEL);
  });
  EXPECT_TRUE(offer(kDrill));
}

TEST_F(PromiseTest, TheMonthCardPaysEachDayByLetter) {
  const int64_t left = ask("getMcardLeftDay").el(2).whole();
  const auto letters = [this] {
    Json all;
    as([&all](server::Player& player) { all = server::mailsOf(player); });
    return std::ranges::count_if(all, [](const Json& mail) { return mail["content2"].text() == "10|100"; });
  };
  Time::advance(3 * kDay);
  EXPECT_EQ(ask("getMcardLeftDay").el(2).whole(), left - 3);
  EXPECT_EQ(letters(), 3);
  Time::advance(5000 * kDay);                              // none is missed, however long he is away
  EXPECT_EQ(ask("getMcardLeftDay").el(2).whole(), 0);
  EXPECT_EQ(letters(), left - 3);                          // the first ones are older than a week
}

TEST_F(PromiseTest, TheLadiesShopSellsWhatHeHasSeenAndNeeds) {
  ask("getFemaleShopInfo");
  Time::advance(2 * kDay);
  const Json answer = ask("doFemaleShopSwap", 1);
  EXPECT_EQ(answer.el(2), Json(1002));
  EXPECT_EQ(answer.el(3), ask("getFemaleShopInfo").el(2));
  EXPECT_NE(ask("doFemaleShopSwap", 1).el(2), Json(1002));
  for (const int grown : {3010, 3011, 3012, 3013, 3014}) EXPECT_FALSE(rows::find(answer.el(3), "itemid_goods", grown)) << grown;
}

TEST_F(PromiseTest, ALadyTakesNoMoreThanSheCanFeel) {
  const auto feels = [this](int64_t level) {
    as([level](server::Player& player) {
      Json lady = server::ladyRecord(player, kLady);
      lady.set("fh_flv", level), lady.set("fh_flv_exp", 0);
      server::keepLady(player, lady);
      server::present(player, fmt::format("{}|999", kGift));
    });
  };
  const auto gifts = [this] {
    int64_t count = 0;
    as([&count](server::Player& player) { count = server::held(player, kGift); });
    return count;
  };
  feels(49);
  const int64_t before = gifts();
  EXPECT_EQ(ask("addFemaleHeroFriendShipByItem", kLady, kGift, 999, 1).el(1), Json(1));
  const int64_t after = gifts();
  EXPECT_TRUE(after < before && after > before - 999) << before << " " << after;
  EXPECT_EQ(ask("addFemaleHeroFriendShipByItem", kLady, kGift, 1, 1).el(1), Json(0));
  EXPECT_EQ(gifts(), after);
}

TEST_F(PromiseTest, TheObservatoryGivesItsDustEachDay) {
  constexpr int kADay = 17;                                // at the highest level
  const auto collect = [this] {
    int portions = 0;
    for (int hour = 0; hour < 24; ++hour, Time::advance(3600))
      while (ask("gainObservatoryOutput").el(1).whole() == 1) ++portions;
    return portions;
  };
  logIn("beginner");
  EXPECT_EQ(ask("getObservatoryInfo").el(1), Json(0));
  as([](server::Player& player) { player.world.set("buildings", Json::map({{"20", 20}})); });
  ask("getObservatoryInfo");
  Time::advance(static_cast<double>(Time::midnight(Time::wall()) + kDay) - Time::wall());
  while (ask("gainObservatoryOutput").el(1).whole() == 1) {}
  Time::advance(kDay);
  for (int day = 0; day < 2; ++day) EXPECT_EQ(collect(), kADay) << day;
}

TEST_F(PromiseTest, WhoRentsBuildersGetsTheGoldBackThatWasPromised) {
  const int64_t back = ask("getBuildingTeamFreeInfo").el(2)["gold_rwd"].whole();
  ASSERT_GT(back, 0);
  EXPECT_EQ(ask("addBuildingTeam", 1).el(1), Json(1));
  EXPECT_EQ(ask("getMailsInfoInit2").el(2).el(1)["content2"].text(), fmt::format("10|{}", back));
  EXPECT_EQ(ask("getBuildingTeamFreeInfo").el(2)["gold_rwd"], Json(0));
}

TEST_F(PromiseTest, GuardsTakeTheFreeSeatsByThemselves) {
  const auto guards = [this] { return ask("getWallbuildingInfo").el(2).size(); };
  const int64_t before = guards(), orders = ask("getAutoDefenseingInfo").el(2)["auto_num"].whole();
  Time::advance(1500);
  pass(1);
  EXPECT_EQ(guards(), before + 1);
  EXPECT_EQ(ask("getAutoDefenseingInfo").el(2)["auto_num"].whole(), orders - 1);
}

}  // namespace
