// The comet: one star after a light, ten prizes one by one, and each of them in the bag before it shows.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/hero_star_info.h"
#include "tests/stage.h"

namespace {

// Checks a screen that draws star and dust prizes for gold, and the server command that picks
// them. The helpers build replies in the server's shape, which a test lays down for doAct197
// before draw() taps a button and confirms. The bag and the gold are then read at once, while the
// prize window is looked for after the light has had time to run. The last test bypasses the
// screen and compares the command's real replies with the configured rows.
constexpr int kThunder = 2;

Json star(int number) {
  return Json::map({{"itemid", 901}, {"count", Json::map({{"uhsid", number}, {"hsid", 205}, {"hstype", kThunder}, {"quality", 5}, {"lv", 1}})}});
}
Json dust(int count) { return Json::map({{"itemid", 902}, {"count", count}}); }
Json drawn(int cell, std::initializer_list<Json> prizes) { return ok(Json::array({Json::map({{"id", cell}})}), Json::array(prizes), 1800); }

class CometScreen : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("HeroStar_PackageActivity");
    pass(0.3);
  }
  void draw(const char* button) {
    tap(button);
    pass(0.1);
    tap("btn_yes");
    pass(0.2);
  }
  static bool has(int number) { return static_cast<bool>(HeroStarInfo::getStarInfoByTypeAndUhsid(kThunder, number)["new"]); }
};

TEST_F(CometScreen, OneStarShowsWhereTheLightStops) {
  const int64_t gold = getItemNum(GOLD);
  tap("btn_one");
  pass(0.1);
  tap("btn_no");
  pass(0.1);
  // Saying no to the question must send nothing, so the count of requests is still zero.
  EXPECT_EQ(times("doAct197"), 0);

  answer("doAct197", drawn(1, {star(1)}));
  draw("btn_one");
  EXPECT_TRUE(has(1));
  EXPECT_EQ(getItemNum(GOLD), gold - 200);
  // The star is already in the bag here, 0.2 seconds after the yes, but its window has to wait for
  // the light.
  EXPECT_FALSE(isShow("GetNewHeroStar"));
  pass(8);
  EXPECT_TRUE(isShow("GetNewHeroStar"));
  tap("pnl_back");
  pass(0.1);

  // With no cell to run to, the window must be up within the 0.2 seconds that draw() lets pass
  // after the yes, not after 8.
  answer("doAct197", drawn(26, {star(2)}));                // there is no such place
  draw("btn_one");
  EXPECT_TRUE(isShow("GetNewHeroStar"));
}

TEST_F(CometScreen, ANewDayBringsAnother) {
  answer("doAct197", drawn(1, {star(1)}));
  draw("btn_one");
  // Midnight falls while the light is still running. The new day's request has to wait until the
  // window is closed, so the count stays at 1 and then becomes 2.
  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime()));
  pass(8);
  EXPECT_TRUE(isShow("GetNewHeroStar"));                   // first what he drew yesterday
  EXPECT_EQ(times("getAct197Info"), 1);
  tap("pnl_back");
  pass(2);
  EXPECT_EQ(times("getAct197Info"), 2);
}

TEST_F(CometScreen, TenPrizesWaitForEachStar) {
  answer("doAct197", drawn(1, {dust(20), star(1), dust(30), star(2)}));
  draw("btn_ten");
  EXPECT_TRUE(has(1) && has(2));
  // Of the four prizes two are stars, so two windows come in turn, the next one within a second of
  // closing the last.
  for (int shown = 0; shown < 2; ++shown) {
    pass(1);
    ASSERT_TRUE(isShow("GetNewHeroStar"));
    tap("pnl_back");
    pass(0.05);
  }
  pass(1);
  EXPECT_FALSE(isShow("GetNewHeroStar"));
  EXPECT_TRUE(says("星尘x30"));
  EXPECT_EQ(text("lbl_head"), "抽取结果：");
}

TEST_F(CometScreen, StarsComeAsTheBoardShowsThem) {        // of that suit, for that troop
  server::Player lord(7, "rich");
  int stars = 0;
  for (int draws = 0; draws < 8; ++draws) {
    // Cells and prizes lie at the same places of the second and third part of the reply, both
    // counted from 1.
    const Json reply = (*server::Command::find("doAct197"))(lord, Json::array({10})), cells = reply.el(2);
    for (int i = 1; i <= cells.size(); ++i) {
      // Cell 17 belongs to row 1 of the table. Cells up to 16 find no row and are skipped below.
      const Json prize = ConfigData::rows("act197").el(cells.el(i)["id"].whole() - 16), line = reply.el(3).el(i)["count"]["suit_prop"].el(1);
      if (!prize) continue;
      // Whole division drops the last two digits first: 305 would become 3 and then 30.
      EXPECT_EQ(line["suit_id"].whole(), prize["suit"].whole() / 100 * 10);
      EXPECT_EQ(line["ability"].el(1)["self_soldier"], prize["soldier"]);
      ++stars;
    }
  }
  // Without this the test would also pass if no draw had brought a star.
  EXPECT_GT(stars, 0);
}

}  // namespace
