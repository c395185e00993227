// What the map offers around the capital: the way back to the middle of the world, and the news of another imperial city.
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/territory.h"
#include "tests/stage.h"

namespace {

class CapitalRegion : public Stage {
 protected:
  void enter() {
    logIn("beginner");
    asPlayer([](server::Player& player) { player.set("getPlayerInfo", "ulevel", 20); });   // newcomers have never been in the middle
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(1);
    DialogManager.closeAllDialog();                        // what his levels have brought
  }
  Widget medal(std::string_view text) const {
    constexpr int kMost = 9;
    for (int number = 1; number <= kMost; ++number)
      if (const Widget each = cell("side", number); each["lbl"].text().starts_with(text)) return each["btn"];
    return {};
  }
};

TEST_F(CapitalRegion, WhoLivesOnTheRimMayComeBack) {
  enter();
  EXPECT_FALSE(medal("国宴"));                               // it makes room meanwhile
  tap(medal("重返州城"));
  pass(0.3);
  tap("btn_goto");
  pass(0.3);
  EXPECT_TRUE(says("打过10级流寇才能传送至州城"));
  push(4, R"({"atk_lv": 10, "win_count": 40})");
  tap("btn_goto");
  pass(1);
  EXPECT_EQ(sent("moveCastle"), Json::array({4, 1}));
  EXPECT_FALSE(isShow("cpt_goto_city_ui"));
  const int area = Spot::of(Uinfo::getCastleId()).area();
  EXPECT_TRUE(area / 5 % 4 && area % 5 % 4) << area;
  EXPECT_FALSE(medal("重返州城"));
  EXPECT_TRUE(medal("国宴"));
}

TEST_F(CapitalRegion, TheNewCityIsAnnouncedUntilItOpens) {
  answer("getNewInnerInfo", [](const Json&) { return ok(Json::map({{"status", 10001}, {"open_ts", getSvcTime() + 90}})); });
  enter();
  tap(medal("开启倒计时00:"));
  pass(0.3);
  EXPECT_TRUE(says(Time::text(Territory::opening(), "%Y年")));
  tap("new_capital_mng_ui");
  pass(0.3);
  EXPECT_FALSE(isShow("new_capital_mng_ui"));
  passLong(95);
  EXPECT_FALSE(medal("开启倒计时00:"));
}

}  // namespace
