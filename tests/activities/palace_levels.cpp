// The wheel of cards: what each level of the palace opens.
#include "game/activities/card_wheel.h"
#include "game/city/building_manager.h"
#include "game/config/ids.h"
#include "game/ui/effects.h"
#include "tests/stage.h"

namespace {

std::string levels(const CardWheel& wheel) {               // left, front, right
  std::string all;
  for (const size_t card : {wheel.onTheLeft(), wheel.front(), wheel.onTheRight()}) all += std::to_string(wheel.cards[card].level) + " ";
  return all;
}

TEST(TheCardWheel, ShowsALevelFurtherOnWithEachThirdOfATurn) {
  CardWheel wheel(3, 30);
  wheel.start(10);
  EXPECT_EQ(levels(wheel), "9 10 11 ");
  wheel.turn(120);
  EXPECT_EQ(levels(wheel), "8 9 10 ");
  wheel.turn(-240);
  EXPECT_EQ(levels(wheel), "10 11 12 ");

  for (const auto& [end, way] : {std::pair(3, 1), std::pair(30, -1)}) {
    SCOPED_TRACE(end);
    wheel.start(end);
    EXPECT_FALSE(wheel.turn(way * 50));                    // nothing lies beyond
    EXPECT_EQ(wheel.cards[wheel.front()].angle, 0);
    wheel.start(end + way);
    wheel.turn(way * 500);                                 // however quick the finger is
    EXPECT_EQ(wheel.cards[wheel.front()].level, end);
  }
}

class PalaceLevels : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("ActivityList", 112);
    pass(0.3);
  }
  Widget card() const {                                    // in front: of the three, the largest
    for (const char* each : {"card_1", "card_2", "card_3"})
      if (part(each).node()->scale().x > 0.99f) return part(each);
    return {};
  }
  std::string front() const { return card()["lbl_title"].text(); }
  void goOn() {
    tap(card()["btn_go"]);
    pass(1);
  }
};

TEST_F(PalaceLevels, BringRewardsAndLeadToWhatTheyOpen) {
  EXPECT_EQ(front(), "Lv.24 主城开放功能");                      // the first that is left
  for (const int level : {24, 25, 26}) {
    tap("btn_get");
    pass(1);
    EXPECT_EQ(sent("getAct112Reward"), Json::array({level}));
  }
  EXPECT_EQ(front(), "Lv.27 主城开放功能");
  EXPECT_TRUE(says("官府27级可领取"));
  EXPECT_TRUE(says("官府27级 太学院27级"));

  drag("pnl_wheel", {300, 0});                             // a third of a turn
  pass(1);
  EXPECT_EQ(front(), "Lv.26 主城开放功能");
  for (int step = 0; step < 4; ++step) tap("btn_left"), pass(1);
  EXPECT_EQ(front(), "Lv.22 主城开放功能");
  tap("btn_right");
  pass(1);
  EXPECT_EQ(front(), "Lv.23 主城开放功能");
  goOn();
  EXPECT_FALSE(isShow("ActivityList"));
}

TEST_F(PalaceLevels, LeadPastNothingThatWaitsInABuilding) {
  answer("getAct112Info", ok(Json::parse(R"({"cfg":[{"mainlv":4,"items":"1|5"}],"enable":[4],"received":[]})")));
  for (const bool waits : {false, true}) {
    SCOPED_TRACE(waits);
    showDialog("ActivityList", 112);
    pass(0.3);
    EXPECT_EQ(front(), "Lv.4 主城开放功能");
    goOn();
    EXPECT_EQ(isShow("EquipComb"), !waits);
    EXPECT_EQ(BuildingManager::itemAt(BuildingType::BLACKSMITH)["harvest"].has(ButtonEffect::CIRCLE), waits);
    if (waits) break;
    DialogManager.closeAllDialog();
    showDialog("ModEquipComb_Preview", 101);               // forged within two minutes
    tap("btn_comb");
    pass(121);
    DialogManager.closeAllDialog();
  }
}

}  // namespace
