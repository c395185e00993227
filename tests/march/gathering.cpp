// Gathering: what is there, what a hero would bring, and driving off who came before.
#include "game/march/gathering.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/items/gain.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

// Checks the arithmetic of gathering by itself, then the dialog ModAtkRes on a running map. enter
// brings an account to the map, choose opens a place there and go presses the main button. What go
// does depends on the place: on a free one it sends the chosen hero, on one held by somebody else
// it first leads to the list of heroes, and another go sends. Tests therefore count requests
// before and after a step to see what was really asked.
class GatheringTest : public Stage {
 protected:
  void enter(const std::string& account) {
    logIn(account);
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.5);
  }
  void choose(Spot spot) {
    World::choose(spot);
    pass(0.5);
    if (isShow("guide_n2")) tap("Panel_text"), pass(0.2);  // a young lord is told what it is
    // A failed ASSERT leaves just this helper, and the test itself goes on; look at the first
    // failure when several follow.
    ASSERT_TRUE(isShow("ModAtkRes"));
  }
  void go() {
    tap("btn_go");
    pass(0.3);
  }
};

TEST(Gathering, TheTimeFollowsFromTheHeroAndFromWhatIsLeft) {
  constexpr Gathering::Rates kRates{.most = 5000, .anHour = 500};
  // The time is the shorter of what the hero's quality allows and what the place still holds, and
  // the harvest is that time at 500 an hour. Quality 1 stays one hour and brings 500 of 1000; with
  // 300 left he needs 0.6 hours, 2160 seconds. Quality 5 allows 6 hours, quality 6 allows 9. An
  // empty place gives 0 for both.
  const struct {
    const char* detail;
    int quality;
    int64_t seconds, harvest;
  } kCases[] = {{R"({"res_count": 1000})", 1, 3600, 500},
                {R"({"res_count": 300})", 1, 2160, 300},
                {R"({"res_count": 5000})", 5, 6 * 3600, 3000},
                {R"({"res_count": 5000})", 6, 9 * 3600, 4500},
                {R"({"res_count": 750, "res_ori": 1000})", 2, 5400, 750},
                {R"({"res_count": 0, "res_ori": 5000})", 1, 0, 0}};
  for (const auto& [detail, quality, seconds, harvest] : kCases) {
    SCOPED_TRACE(detail);
    EXPECT_EQ(Gathering::secondsLeft(kRates, Json::parse(detail), quality), seconds);
    EXPECT_EQ(Gathering::harvest(kRates, Json::parse(detail), quality), harvest);
  }
}

TEST_F(GatheringTest, AHeroBringsWhatHeHasGathered) {
  enter("beginner");
  choose({128, 73});
  EXPECT_TRUE(says("剩余资源:5,700/5,700"));
  EXPECT_TRUE(says("预计收获:粮草x1,200"));
  const int64_t food = getItemNum(FOOD);
  tap(cell("grid_hero", 1));                               // nobody
  pass(0.2);
  EXPECT_TRUE(says("预计收获:--"));
  go();
  EXPECT_TRUE(says("请选择一位出击武将"));
  tap("btn1");
  pass(0.2);
  // Counted before the hero is chosen, because the choice itself asks for the place again, and the
  // departure then reloads the fields.
  const int asked = times("getResLandDetail"), fields = times("getLocalMapByPos");
  tap(cell("grid_hero", 1));
  pass(0.2);
  EXPECT_EQ(times("getResLandDetail"), asked + 1);         // somebody may have come there meanwhile
  go();
  EXPECT_FALSE(isShow("ModAtkRes"));
  EXPECT_EQ(times("getLocalMapByPos"), fields + 1);
  ASSERT_EQ(marches().size(), 1u);
  EXPECT_LT(getItemNum(FOOD), food);
  pass(60);
  EXPECT_EQ(marches()[0].kind, MarchKind::Gather);
  // The place is his own now, so a second hero is turned down with a message.
  choose({128, 73});
  go();
  EXPECT_TRUE(says("已经有武将在采集了"));
}

TEST_F(GatheringTest, RuinsYieldATreasureToWhoStaysToTheEnd) {
  constexpr Spot kRuin{244, 269};
  enter("rich");
  // Reads the count from the record of his castle on the map. That land has to be loaded, so the
  // view must be back at the castle before this is called.
  const auto treasures = [] { return World::landAt(Spot::of(Uinfo::getCastleId()))->row["act_170_treasure"].whole(); };
  Time::advance(4 * 3600.0);                               // until his other armies are home, one with a treasure
  pass(90);
  const int64_t before = treasures();
  // The visit that is broken off comes first and must add nothing, so the same starting count
  // serves both rounds; stays counts as 0 or 1 in the sum below.
  for (const bool stays : {false, true}) {
    SCOPED_TRACE(stays);
    choose(kRuin);
    EXPECT_TRUE(says("探访获得:木材x1,000,000 古代珍宝*1"));
    const int64_t wood = getItemNum(WOOD);
    go();
    pass(200);
    const auto visit = std::ranges::find_if(marches(), [kRuin](const March& march) { return march.aim == kRuin; });
    ASSERT_NE(visit, marches().end());
    EXPECT_EQ(visit->kind, MarchKind::Gather);
    // Who stays has the clock moved to the end of his visit; the other is called back by the
    // number of his visit, wrid.
    if (stays)
      Time::advance(static_cast<double>(visit->until - getSvcTime()));
    else
      ask(session(), Request("callResBack", visit->row["wrid"]));
    World::jump(Spot::of(Uinfo::getCastleId()));
    pass(200);
    EXPECT_EQ(treasures(), before + stays);
    EXPECT_EQ(getItemNum(WOOD) > wood, stays);
  }
}

TEST_F(GatheringTest, WhoCameBeforeIsLookedAtFirst) {
  enter("rich");
  // Set before the place is opened, so that the first go meets the question about protection.
  Uinfo::setProtectTs(getSvcTime() + 3600);
  choose({259, 257});
  EXPECT_EQ(text("btn_go"), "占领采集点");
  EXPECT_EQ(text("lbl_need"), fmt::format("需要{}级武将", Gathering::rates(*World::landAt({259, 257})).level));
  EXPECT_FALSE(part("grid_hero"));
  go();
  EXPECT_TRUE(says("攻打别人的采集田保护罩会消失"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(part("grid_hero"));
  // Without protection that question can't come again, and a btn_yes after the next go can be
  // about the price alone.
  Uinfo::setProtectTs(0);
  go();
  if (part("btn_yes")) tap("btn_yes");                     // one of his own state has a price
  pass(0.3);
  // The first go has sent no attack; it just led to the heroes.
  EXPECT_EQ(times("doAtkCastle"), 1);
  EXPECT_FALSE(isShow("ModAtkRes"));
}

TEST_F(GatheringTest, WhatWasNotToldIsAskedForAgain) {
  answer("getResLandDetail", refuse("稍后再试"));
  enter("rich");
  choose({259, 257});
  hostOf(Host::Info).closeAllDialog();
  const int before = times("getResLandDetail");
  // With the details refused, the button asks for them once more instead of going on without them.
  go();
  EXPECT_EQ(times("getResLandDetail"), before + 1);
}

TEST_F(GatheringTest, WhoCameBeforeMayHaveLeft) {
  enter("rich");
  // This record names nobody who gathers, so the dialog must offer the heroes although the map
  // still showed the place as taken.
  answer("getResLandDetail", Json::parse(R"([1, {"land_type": 303, "res_count": 500}])"));
  choose({259, 257});
  EXPECT_TRUE(says("该资源点未被采集"));
  go();
  EXPECT_TRUE(part("grid_hero"));
}

TEST_F(GatheringTest, WhoLacksTheGoldToDriveOffAFriendMayBuySome) {
  enter("rich");
  reduceItems({{GOLD, getItemNum(GOLD)}});
  choose({249, 267});
  // The gold is looked at before the heroes are shown: without it the first go ends in this
  // question, while with enough the same place goes on to the list.
  go();
  EXPECT_TRUE(says("元宝不足，是否前往充值？"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(isShow("VIP"));
}

TEST_F(GatheringTest, OneOfHisOwnStateIsDrivenOffForGold) {
  enter("rich");
  choose({249, 267});
  const int64_t gold = getItemNum(GOLD);
  go();
  EXPECT_TRUE(part("grid_hero"));
  go();
  EXPECT_TRUE(says("强制出征需要20元宝"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  // The price must not be taken a second time when the server's own count arrives.
  push(7, Json::array({1, Json::map(), 0}).write());       // he is told anew what he has
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 20);
  EXPECT_GT(Uinfo::getProtectTs(), getSvcTime());          // nobody takes revenge
}

}  // namespace
