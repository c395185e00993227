// Gazing at the stars: one by one, in a row, and what ends that.
#include "game/heroes/gazing.h"
#include "game/items/items.h"
#include "game/player/hero_star_info.h"
#include "tests/stage.h"

namespace {

// Counts how often a place stands in lit and stores that as activated, so sky({1, 3}) starts with
// 1, 0, 1 and goes on with zeros.
Json sky(std::initializer_list<int> lit) {
  Json places = Json::array();
  for (int place = 1; place <= Gazing::kPlaces; ++place) places.add(Json::map({{"activated", std::ranges::count(lit, place)}}));
  return places;
}

// Both callbacks write to one log, so a test sees orders and messages in the order they came. They
// hold this, so a Watcher must stay where it was made.
struct Watcher {                                           // what it has ordered
  std::string log{};
  Gazing gazing{{.ask = [this](int place) { log += fmt::format("{} ", place); }, .tell = [this](const char* why) { log += std::string(why) + " "; }}};
};

TEST_F(Stage, TheHighestLitPlaceIsGazedAtUntilSomethingEndsIt) {   // the places cost 10, 20, 40, 80 and 160
  Watcher him;
  Gazing& gazing = him.gazing;
  gazing.begin(sky({1, 2}), 100);
  // Place 3 is dark under sky({1, 2}), so the tap orders nothing. The log begins with 2, from the
  // run that turn() starts.
  gazing.tap(3);
  gazing.turn();
  gazing.arrived(sky({1, 3}), 80);
  gazing.next();
  gazing.arrived(sky({1, 4}), 40);
  // Place 4 costs 80 and 40 are left, so a message comes instead of an order.
  gazing.next();
  EXPECT_EQ(him.log, "2 3 星尘数量不足 ");
  EXPECT_TRUE(gazing.still());

  him.log.clear();
  gazing.buy(500);
  gazing.turn();
  gazing.turn();                                           // ended before the answer
  // The answer for place 4 is still out, so this third turn must neither start a new run nor order
  // again.
  gazing.turn();
  EXPECT_FALSE(gazing.runs());
  EXPECT_FALSE(gazing.still());
  // 40 were left and 500 bought, less 80 for place 4: 460.
  gazing.arrived(sky({1}), 460);
  gazing.next();
  EXPECT_EQ(him.log, "4 ");
  EXPECT_TRUE(gazing.still());

  him.log.clear();
  gazing.turn();
  gazing.arrived(sky({1, 5}), 450);                        // the last place: that was the aim
  gazing.next();
  EXPECT_EQ(him.log, "1 ");
  // With place 5 lit nothing is left to aim for, so turning brings a message and no order.
  gazing.turn();
  EXPECT_EQ(him.log, "1 最高阶点亮成功 ");

  him.log.clear();
  gazing.tap(1);
  gazing.tap(1);                                           // one at a time
  gazing.turn();
  gazing.refused();
  EXPECT_TRUE(gazing.still());
  EXPECT_EQ(him.log, "1 ");
}

TEST_F(Stage, StargazingBringsAJewelForDust) {
  enterCity();
  showDialog("HeroStar");
  pass(0.2);
  tap("btn_watch");
  pass(0.3);
  const int64_t before = HeroStarInfo::getAllStartInfo().size(), dust = Json(text("lbl_StardustCount")).whole();
  tap(cell("places", 1)["btn_watch"]);
  pass(0.2);
  tap("btn_close");                                        // not while he gazes
  EXPECT_TRUE(isShow("HeroStarWatch"));
  pass(1.5);
  EXPECT_EQ(Json(text("lbl_StardustCount")).whole(), dust - 10);
  EXPECT_EQ(HeroStarInfo::getAllStartInfo().size(), before + 1);
  EXPECT_TRUE(cell("pnl_reward", 8)["name"].shown());
  tap("btn_buyStardust");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(Json(text("lbl_StardustCount")).whole(), dust + 90);
  EXPECT_EQ(getItemNum(902), dust + 90);                   // the bag shows it too

  // The refusal must be told and must end the run, with the button back at the words that offer
  // one.
  answer("doStargaze", refuse("云层太厚"));
  tap("btn_watchStarLoop");
  pass(0.3);
  EXPECT_TRUE(says("云层太厚"));
  EXPECT_EQ(text("btn_watchStarLoop"), "一键观星");
}

}  // namespace
