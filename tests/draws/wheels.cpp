// Wheels stop where the server has drawn, and what they brought is in the bag before they do.
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/draws/wheel.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/activity.h"
#include "server/deeds.h"
#include "server/purse.h"
#include "tests/activities/activity_stage.h"

namespace {

// Tests wheels from the geometry of a turn up to whole pages. Turn gives the angle at a time and
// sectorAt() the sector under an angle; both are checked without a page. On the pages a tap starts
// a turn, the server's answer is booked at once, and the words about it wait until the wheel
// stops, is tapped or is cut short. Several tests act as a player and run server commands
// directly, to check how turns are earned and spent. Others end a turn early by closing its page
// or destroying the wheel.
double within(double angle) { return std::fmod(angle, 360); }

TEST(Turn, StopsAtItsAimAfterAnotherRound) {
  for (const Turn::Pace pace : {Turn::Pace{1, 1}, Turn::Pace{2, 4}})
    for (const double from : {0.0, 123.0, 359.0})
      for (const double aim : {4.0, 23.0, 337.0}) {
        const Turn turn(from, aim, pace);
        // This is the angle still covered after the time faster plus slower. It has to be more
        // than one round and less than three.
        const double braked = turn.at(turn.length()) - turn.at(pace.faster + pace.slower);
        // None of the aims lies close to 0 or 360, where a tiny error would turn 0 into almost
        // 360.
        EXPECT_NEAR(within(turn.at(turn.length())), aim, 1e-6);
        EXPECT_GT(braked, 360);
        EXPECT_LT(braked, 1080);
        // The wheel must never turn back. The last sample can lie beyond the length, where the
        // angle has to hold as well.
        for (double time = 0; time < turn.length(); time += 0.1) EXPECT_GE(turn.at(time + 0.1), turn.at(time));
      }
}

TEST(Sectors, BeginAtTheTop) {
  EXPECT_EQ(sectorAt(0), 8);
  // An edge belongs to the sector that ends there: 45 is still in 1 and 45.1 is in 2. So 0 and 360
  // both fall into the eighth.
  EXPECT_EQ(sectorAt(45), 1);
  EXPECT_EQ(sectorAt(45.1), 2);
  EXPECT_EQ(sectorAt(360), 8);
}

class Wheels : public ActivityStage {
 protected:
  // Rounded to whole degrees, so that the angles can be compared exactly.
  int pointer(const char* arrow) const { return static_cast<int>(std::lround(part(arrow).node()->rotation())); }
};

TEST_F(Wheels, IronIsBookedBeforeTheWheelShowsIt) {
  const int64_t iron = getItemNum(IRON);
  answer("doAct103", ok(Json::map({{"reward", 7}, {"metal", 10000}})));
  enter(103);
  EXPECT_EQ(text("game_num"), "3");
  EXPECT_TRUE(says("再消耗  镔铁x12K，可奖励1次转盘次数"));
  tap("btn_run");
  pass(0.2);
  // The iron and the count of turns change within 0.2 seconds, while the words about the prize are
  // still held back.
  EXPECT_EQ(getItemNum(IRON), iron + 10000);
  EXPECT_EQ(text("game_num"), "2");
  EXPECT_FALSE(says("获得10000镔铁"));
  tap("btn_run");                                          // out of reach meanwhile
  EXPECT_EQ(times("doAct103"), 1);
  tap("btn_arw");                                          // and this ends it
  EXPECT_TRUE(says("获得10000镔铁"));
  // Three resting angles, 18 degrees apart, are accepted, as the test doesn't fix which one is
  // taken.
  EXPECT_TRUE(pointer("btn_arw") == 4 || pointer("btn_arw") == 22 || pointer("btn_arw") == 40);
  pass(3);
  EXPECT_FALSE(part("lit").shown());

  tap("btn_run");
  pass(1);
  // The page shows the iron without the new prize while the wheel turns, and 10K more once it has
  // stopped. Showing it at once would give the result away.
  EXPECT_TRUE(says("拥有镔铁:970K"));
  pass(15);
  EXPECT_TRUE(says("拥有镔铁:980K"));                          // by itself
  tap("btn_run");
  pass(1);
  // This event ends a running turn at once: the words are there without any time passing.
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
  EXPECT_TRUE(says("获得10000镔铁"));
  EXPECT_EQ(text("game_num"), "0");
  tap("btn_run");
  EXPECT_TRUE(says("可用次数为0"));
  // The fourth tap finds no turns and sends nothing.
  EXPECT_EQ(times("doAct103"), 3);
}

TEST_F(Wheels, TheListTurnsOnceTheyHaveShownWhatIsWon) {
  enter(103);
  tap("btn_run");
  pass(0.2);
  // The push would turn the list to page 150, but page 103 has to stay until its turn is over. The
  // tap on the arrow ends the turn and so lets the change through.
  push(58, 150);
  pass(1);
  EXPECT_TRUE(isShow("Activity103"));
  tap("btn_arw");
  EXPECT_TRUE(says("获得"));
  pass(0.3);
  EXPECT_TRUE(isShow("Activity150"));
}

TEST_F(Wheels, NoCountLetsIronFallForEver) {
  // The smallest int64_t has no positive counterpart, so code that counts down or negates it could
  // run without end or overflow. The page just has to survive it.
  answer("doAct103", ok(Json::map({{"reward", 7}, {"metal", std::numeric_limits<int64_t>::min()}})));
  enter(103);
  tap("btn_run");
  pass(0.2);
  tap("btn_arw");
  EXPECT_TRUE(isShow("Activity103"));
}

TEST_F(Wheels, ATurnIsBoughtWithIron) {
  const int64_t gold = getItemNum(GOLD), iron = getItemNum(IRON);
  enter(103);
  tap("btn_buy_num");
  EXPECT_TRUE(says("花费100元宝购买镔铁*1000，获赠1次转盘次数"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  EXPECT_EQ(getItemNum(IRON), iron + 1000);
  // Three turns were there, and the purchase adds one.
  EXPECT_EQ(text("game_num"), "4");

  tap("btn_upd_weapon");
  pass(0.2);
  EXPECT_FALSE(isShow("ActivityList"));
  tap("btn_close");
  pass(0.3);
  // The button leaves the list for another window, and closing that one has to bring him back to
  // the same page.
  EXPECT_TRUE(isShow("Activity103"));
}

TEST_F(Wheels, RechargingBringsTurnsOfTheIronOne) {
  asPlayer([](server::Player& player) { server::did(player, server::Deed::Charged, 0, 600); });
  enter(103);
  // Recharging 600 adds two turns to the three he has.
  EXPECT_EQ(text("game_num"), "5");
}

TEST_F(Wheels, TheIronOneBringsBackLessThanItTakes) {
  asPlayer([](server::Player& player) {
    const auto ask = [&player](const char* command) { return (*server::Command::find(command))(player, Json::array()).el(2); };
    constexpr int64_t kMuch = 10'000'000;
    // Given before the first count is taken, so before includes it and the final comparison covers
    // all that is spent and won.
    server::give(player, server::itemText(IRON, kMuch));
    const int64_t before = server::held(player, IRON), turns = ask("getAct103Info")["count"].whole();
    // metal is what must still be spent for the next turn. Paying exactly that much brings one
    // more.
    server::pay(player, server::itemText(IRON, ask("getAct103Info")["metal"].whole()));
    EXPECT_EQ(ask("getAct103Info")["count"], Json(turns + 1));
    // Spending five million more earns further turns, and the loop below uses them all up.
    server::pay(player, server::itemText(IRON, kMuch / 2));
    while (ask("getAct103Info")["count"].whole() > 0) ask("doAct103");
    // What all those turns won together must be less than the iron spent to earn them, or the
    // wheel would feed itself.
    EXPECT_LT(server::held(player, IRON), before);
    player.world.set("ironWheelBonus", -99);               // of an older game, in which less iron earned one
    ask("addAct103Count");
    // The loop left no turns, so the 1 is the one just added, and the -99 must not swallow it.
    EXPECT_EQ(ask("getAct103Info")["count"], Json(1)) << "he has paid for it";
  });
}

TEST_F(Wheels, TheDailyOneSuppliesACityAsItHasGrown) {
  // The page is told that a turn is left, whatever the server itself has counted.
  answer("getAct194Info", ok(Json::map({{"step", 0}, {"left", 1}, {"maxCount", 1}})));
  // The same prize is worth 1000 wood at level 3 and 37000 at level 10.
  for (const auto& [palace, most] : {std::pair(3, 1000), std::pair(10, 37000)}) {
    asPlayer([&](server::Player& player) {
      player.world.set("buildings", Json::map({{"10", palace}}));
      player.world.set("wheels", Json::map({{"194", Json::array({2})}}));
      // Removed so that the second round starts as the first did, whatever a draw has noted there.
      player.world.remove("today");
    });
    const int64_t before = getItemNum(WOOD);
    enter(194);
    tap("btn_run");
    pass(5);
    EXPECT_EQ(getItemNum(WOOD), before + most);
    // Closed so that the next round opens a page of its own.
    DialogManager.closeDialogByName("ActivityList");
  }
}

TEST_F(Wheels, ADayHasItsTurns) {
  answer("getAct194DailyReward", ok(Json::map({{"id", 1}}), Json::array({Json::map({{"itemid", 16002}, {"count", 1}})}), 2));
  const int64_t caskets = getItemNum(16002);
  enter(194);
  EXPECT_EQ(text("lbl_count"), "3/3");
  // While the wheel stands still, tapping its arrow starts a turn; during a turn such a tap would
  // end it.
  tap("img_arrow");                                        // its middle looks like a button
  pass(0.2);
  EXPECT_EQ(getItemNum(16002), caskets + 1);
  EXPECT_FALSE(Activity{Uinfo::getActivityInfo(194)}.calls());
  DialogManager.closeDialogByName("ActivityList");         // in the middle of it
  enter(194);
  // The page was closed before the wheel had stopped. Opened again, it must show the pointer where
  // that turn was to end.
  EXPECT_TRUE(pointer("img_arrow") == 322 || pointer("img_arrow") == 338 || pointer("img_arrow") == 354);

  answer("getAct194Info", refuse("活动已关闭"));
  enter(194);
  EXPECT_TRUE(says("活动已关闭"));
  // A refused request closes this page alone, and the list around it stays open.
  EXPECT_FALSE(isShow("Activity194"));
  EXPECT_TRUE(isShow("ActivityList"));

  answer("getAllActivity", ok(Json::array({Json::map({{"aid", 194}, {"startts", 1}, {"endts", 4000000000}})})));
  enter(194);                                              // there is no other one
  tap("btn1");
  const int asked = times("getAct194Info");
  // The list now holds nothing but this activity, so tapping it can't switch pages. It still has
  // to ask again.
  tap(cell("list_act", 1));
  pass(0.3);
  EXPECT_EQ(times("getAct194Info"), asked + 1);
}

TEST_F(Wheels, EndWithTheirPage) {
  // The scope is declared outside the block and so outlives the wheel, which is destroyed in the
  // middle of its turn. Neither that nor ending the scope may call the function given to spin(),
  // which would fail the test.
  Scope shown;
  {
    Wheel wheel(shown, Widget(layouts::make("Activity194")));
    wheel.spin(23, [] { FAIL(); });
  }
  shown.end();
}

TEST_F(Wheels, TheFestivalSaysWhyThereIsNoTurn) {
  // No turn is left in either case. The charge decides the words: 299 is just short of what is
  // needed, and 300 reaches it, so the turn must have been used.
  for (const auto& [charge, why] : {std::pair(299, "今日充值未达标"), std::pair(300, "今日已领取")}) {
    answer("getAct607Info", ok(Json::map({{"step", 0}, {"left", 0}, {"maxCount", 1}, {"charge", charge}})));
    ActivityManager.showDialog("Activity607", 607);
    pass(0.2);
    tap("btn_run");
    EXPECT_TRUE(says(why));
  }
  // Both refusals come from the page itself, without a request.
  EXPECT_EQ(times("getAct607DailyReward"), 0);
}

}  // namespace
