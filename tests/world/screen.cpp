// What stands around the map: the time of the year, and what helps for a while.
#include "engine/time.h"
#include "engine/ui/image.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/spend.h"
#include "game/player/lord.h"
#include "game/player/march_time.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

Json buffs(int64_t first, int64_t second) {
  const int64_t now = getSvcTime();
  return Json::array({Json::map({{"itemid", 18401}, {"type", 18401}, {"end_ts", now + first}}), Json::map({{"type", 6}, {"end_ts", now + 90}}),
                      Json::map({{"itemid", 8001}, {"type", 8001}, {"end_ts", now + second}})});
}

TEST_F(Stage, TheMapShowsWhatHelpsHim) {
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.2);
  EXPECT_EQ(cell("scrollView_buff", 1)["lbl_time"].text(), "71小时+");             // the officer who hurries his armies
  push(33, buffs(5999, 6000).write());
  pass(0.2);
  EXPECT_EQ(cell("scrollView_buff", 1)["lbl_time"].text(), "99:59");
  EXPECT_EQ(cell("scrollView_buff", 2)["lbl_time"].text(), "1小时+");              // what came without an item shows nowhere
  tap(cell("scrollView_buff", 1)["img_icon"]);
  pass(0.2);
  EXPECT_TRUE(says("搜查令"));
  push(33, buffs(3, 600).write());
  pass(0.2);
  const int asked = times("getUserBuffInfo");
  answer("getUserBuffInfo", Json::array({1, Json::array()}));
  pass(4);
  EXPECT_EQ(times("getUserBuffInfo"), asked + 1);
  EXPECT_FALSE(cell("scrollView_buff", 2));                // only the officer is left
}

TEST_F(Stage, TheMapGuidesALordOfLevel16Once) {
  asPlayer([](server::Player& player) { player.set("getPlayerInfo", "ulevel", 16); });
  enterCity();
  int guided = 0;
  session().on(EventName::GUIDE_WORLD, [&](const Json&) { ++guided; });
  for (const char* screen : {"MapModNext", "City", "MapModNext"}) {
    GameUI::switchUI(screen);
    pass(1.5);
  }
  EXPECT_EQ(guided, 1);
}

TEST_F(Stage, ASealBringsAnOfficerWhoHurriesArmies) {
  enterCity();
  const auto seconds = [] { return battle_getDtTime(Json(1200200), Uinfo::getCastleId(), 0); };
  const double before = seconds();
  ask(session(), purchase(11003));
  pass(0.2);
  ask(session(), Request("useItem", 11003, 1).store(gained(2)));
  pass(0.5);
  EXPECT_NEAR(seconds(), before / 2, 1);
  GameUI::switchUI("MapModNext");
  pass(3);
  EXPECT_EQ(cell("scrollView_buff", 1)["lbl_time"].text(), "23小时+");
}

TEST_F(Stage, TheMapTellsTheTimeOfTheYear) {
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.2);
  EXPECT_TRUE(says("秋·五谷丰") && says("资源产量提高10%"));
  EXPECT_FALSE(part("img_season_back"));
  push(31, R"({"open": 1, "season": 4, "night": 1})");
  EXPECT_TRUE(says("冬·雪满城") && says("大雪封山，炉火正旺"));
  push(31, R"({"open": 0, "season": 4})");
  EXPECT_FALSE(says("冬·雪满城") || says("大雪封山"));
}

TEST_F(Stage, EachDawnBringsAnotherSeasonToCityAndMap) {
  enterCity();
  keepPeace();
  const auto land = [this] { return part("ground1").as<Image>()->picture()->name(); };
  constexpr double kNight = 8 * 3600, kDay = 86400;        // it is a late evening of autumn
  EXPECT_EQ(land(), "city/autumn/ground-1.png");
  Time::advance(kNight);
  pass(2);
  EXPECT_EQ(land(), "city/winter/ground-1.png");
  Time::advance(2 * kDay);
  pass(2);
  EXPECT_EQ(land(), "city/ground-1.png");
  GameUI::switchUI("MapModNext");
  pass(0.2);
  EXPECT_TRUE(says("夏·蝉声满") && says("粮草产量提高20%"));
}

TEST_F(Stage, TheMapNamesASeasonThatBeginsWhileItShows) {
  logIn("beginner");
  enterCity();
  keepPeace();
  GameUI::switchUI("MapModNext");
  constexpr double kOpens = 3 * 86400;                     // after his first day has begun
  Time::advance(kOpens - 30);
  pass(5);
  EXPECT_EQ(text("lbl_top_btn_name"), "蜀国");
  pass(30);
  EXPECT_EQ(text("lbl_top_btn_name"), "董卓之乱");
}

}  // namespace
