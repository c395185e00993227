// After the war over the capital: the war god names places, and a state that has found all of its blueprints feasts.
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/digging.h"
#include "game/ui/managers.h"
#include "game/wars/rules.h"
#include "tests/stage.h"

namespace {

// Checks the feast after the war over the capital, first as a rule and then through its dialog.
// The table feeds saved searches to visitOf, which turns round, task and status into what the war
// god says and what the next place costs. The dialog tests open CptWarBqt against the local game,
// and each step relies on the one before: a visit names a place, digging there finishes it, and
// the next visit asks for wine. The last test replaces the server's answers to show a state that
// has every blueprint.
TEST(Banquets, TheWarGodTalksForWine) {
  const struct {
    const char* search;
    bool isVictor;
    Visit::Kind kind;
    int round;
    int64_t price;
  } kCases[] = {
      {R"({"round": 0, "task": 0, "status": 0})", true, Visit::Greets, 0, 0},
      {R"({"round": 1, "task": 1250240, "status": 0})", true, Visit::Named, 0, 0},
      {R"({"round": 1, "task": 1250240, "status": 1})", true, Visit::WantsWine, 1, 100},
      {R"({"round": 4, "task": 1250240, "status": 1})", true, Visit::UsedUp, 3, 400},
      {"null", false, Visit::WantsWine, 1, 100},
      {R"({"round": 2, "task": 1250240, "status": 1})", false, Visit::WantsWine, 3, 400},
      {R"({"round": 3, "task": 1250240, "status": 0})", false, Visit::Named, 3, 400},
      {R"({"round": 3, "task": 1250240, "status": 1})", false, Visit::UsedUp, 3, 400},
      {R"({"round": 100, "task": 1, "status": 0})", false, Visit::Named, 3, 400},
      {R"({"round": -7})", false, Visit::WantsWine, 1, 100},
  };
  // A victor's first place is free, so his rounds count one behind: round 4 finished gives 3 and
  // UsedUp. For others round 2 finished already asks for the third wine at 400. Round 100 is held
  // at 3, and -7 counts like no search at all.
  for (const auto& [search, isVictor, kind, round, price] : kCases) {
    SCOPED_TRACE(search);
    const Visit visit = visitOf(Json::parse(search), isVictor);
    EXPECT_EQ(visit.kind, kind);
    EXPECT_EQ(visit.round, round);
    EXPECT_EQ(visit.price(), price);
  }
}

class BanquetDialogs : public Stage {
 protected:
  BanquetDialogs() { enterCity(); }
  void visit() {
    showDialog("CptWarBqt");
    pass(0.3);
  }
  // Sends the request itself instead of walking the map, so the bag gets nothing and the count of
  // 2019 must stay as it was.
  void dig() {
    ask(session(), Request("diggingInCenter", Uinfo::getMyDig().target));
    pass(0.3);
  }
};

TEST_F(BanquetDialogs, PlacesAreNamedForNothingThenForWine) {
  const int64_t gold = getItemNum(GOLD), plans = getItemNum(2019);
  visit();
  EXPECT_TRUE(says("关山岳: ") && says("6张红色图纸") && says("倒计时  "));
  tap("btn_ok");
  pass(0.5);
  const Spot place = Spot::of(Uinfo::getMyDig().target);
  EXPECT_TRUE(says(fmt::format("[{},{}]", place.x, place.y)));
  EXPECT_EQ(getItemNum(GOLD), gold);
  dig();
  visit();
  EXPECT_TRUE(says("(1张已挖出)"));
  tap("btn_ok");
  pass(0.3);
  EXPECT_TRUE(says("是否花费100元宝购买杏花酿"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(GOLD), gold - 100);
  EXPECT_EQ(getItemNum(2019), plans);                      // what is dug up is booked by who digs on the map
}

TEST_F(BanquetDialogs, WhoHasThemAllFeasts) {
  answer("getUserStateDinner", Json::parse(R"([1, [{"reward": "2019|1", "uname": "甲"}, {"reward": "2019|1", "uname": "乙"},
    {"reward": "2019|1", "uname": "丙"}, {"reward": "7|1", "uname": "丁"}], 3, 4, {"round": 1, "task": 1250240, "status": 0}])"));
  visit();
  EXPECT_TRUE(says("集齐图纸") && says("恭贺倒计时"));
  // Three of the four rewards are 2019; the fourth winner has item 7 and must not be counted here.
  EXPECT_EQ(part("name_2019")["num"].text(), "x3");
  EXPECT_EQ(part("name_2019")["name_1"].text() + part("name_2019")["name_2"].text(), "甲丙");
  answer("celebrateDinnerTask", Json::array({1, "2014|1", 0}));
  // Counted before the tap, since the stubbed reply "2014|1" must add exactly one.
  const int64_t plans = getItemNum(2014);
  tap("btn_congratulate");
  pass(0.5);
  EXPECT_TRUE(says("本国战神关山岳赠予了您一件宝物——") && says("宝物已送入背包。"));
  EXPECT_EQ(getItemNum(2014), plans + 1);
}

}  // namespace
