// The small map in the corner, the map of an area and that of the world.
#include "game/world/areas.h"

#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

class AreaMaps : public Stage {
 protected:
  AreaMaps() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.5);
  }
  void touch(const char* place) {                          // on the map of the world, which finds out by itself what lies there
    running.touches.press(1, part(place).node()->toWorld({}));
    lift();
  }
  void go(Spot there) {
    World::jump(there);
    pass(0.5);
  }
  bool looksAt(Spot spot) const {                          // or at the middle of the land that covers it
    const Point centre = World::centre();
    return std::abs(centre.x - spot.x) < 1 && std::abs(centre.y - spot.y) < 1;
  }
};

TEST_F(AreaMaps, TheSmallOneFollowsTheViewIntoOtherAreas) {
  EXPECT_EQ(text("label_area_name"), "洛阳");
  EXPECT_EQ(times("getAreaMap"), 1);                       // who lives in the centre; its towns have a question of their own
  EXPECT_FALSE(says("领土"));
  go({260, 270});
  EXPECT_EQ(times("getAreaMap"), 1);
  const int centre = times("getCenterAreaMap");
  go({120, 80});
  EXPECT_EQ(times("getAreaMap"), 3);
  EXPECT_EQ(times("getCenterAreaMap"), centre);
  EXPECT_EQ(sent("getAreaMap"), Json::array({"5", 1001}));
  EXPECT_EQ(text("label_area_name"), "朔方");
  pass(1);
  EXPECT_TRUE(says("蜀国领土"));
  pass(3);
  EXPECT_EQ(part("area_name").node()->opacity(), 0);
  go({100, 200});                                          // four areas meet there
  EXPECT_EQ(std::ranges::count(part("map_anchor").node()->children(), -1, &Node::order), 4);
  answer("getAreaMap", refuse("战火未息"));
  go({20, 20});
  EXPECT_EQ(text("label_area_name"), "当前区域未开放");
  EXPECT_TRUE(says("战火未息"));
}

TEST_F(Stage, ARefusalAtTheLoginClosesTheMapOnlyForAWhile) {
  answer("getWorldMap", refuse("稍候"));
  enterCity();
  EXPECT_FALSE(Areas::isOpen(Spot::kCentre));
  answer("getWorldMap", ok(Json::array({Json::map({{"world_pos", Spot::kCentre}, {"open", 1}})})));
  pass(6);
  EXPECT_TRUE(Areas::isOpen(Spot::kCentre));
}

TEST_F(Stage, AFirstLookAtAnotherAreaTellsItsNameToo) {
  enterCity();
  GameUI::switchToWorldCastle(1120080, false);
  pass(2);
  EXPECT_TRUE(says("蜀国领土"));
}

TEST_F(Stage, TheMapOfAnAreaIsExplainedToAYoungLordOnce) {
  logIn("beginner");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.5);
  for (const bool isKnown : {false, true}) {
    tap("btn_open_map");
    pass(0.3);
    EXPECT_EQ(isShow("guide_n2"), !isKnown);
    if (!isKnown) tap("Panel_text"), pass(0.5);
    EXPECT_TRUE(isShow("DetailAreaMap"));
    DialogManager.closeAllDialog();
    pass(0.3);
  }
}

TEST_F(AreaMaps, TellsWhoHoldsHowManyTowns) {
  const auto towns = [](int seatState) {                   // 5, 7 and 5 towns; the seat is one of them
    Json all = Json::array();
    const auto add = [&all](int state, int count) {
      for (int i = 0; i < count; ++i)
        all.add(Json::map({{"land_type", 1001}, {"land_lv", 2}, {"state", state}, {"pos_x", 110 + 5 * state}, {"pos_y", 10 + 5 * i}}));
    };
    add(1, 5), add(2, 6), add(3, 5);
    all.add(Json::map({{"land_type", 1001}, {"land_lv", 9}, {"state", seatState}, {"pos_x", 150}, {"pos_y", 50}}));
    return Json::array({1, all, Json::map({{"world_pos", 5}, {"pos_x", 150}, {"pos_y", 50}})});
  };
  const auto rows = [this] {
    std::string all;
    for (const char* row : {"state_1", "state_2", "state_3"}) all += part(row)["desc"].text() + part(row)["num"].text() + " ";
    return all;
  };
  answer("getAreaMap", towns(3));
  answer("getLocalMapByPos", Json::parse(R"([1, [{"land_type": 1001, "pos_x": 150, "pos_y": 50, "atk_state": "2,3,0,1,1", "protect_ts": 0}]])"));
  showDialog("DetailAreaMap", 120, 80);
  EXPECT_EQ(rows(), "吴国据点6 蜀国据点6 魏国据点5 ");
  EXPECT_TRUE(says("据有临戎"));
  EXPECT_EQ(part("1150050")["signs"].node()->children().size(), 4u);   // an arrow for each state that attacks it, as far as there is room
  answer("getAreaMap", towns(4));                          // nobody's
  showDialog("DetailAreaMap", 120, 80);
  EXPECT_EQ(rows(), "蜀国据点6 魏国据点5 吴国据点5 ");
  EXPECT_FALSE(says("据有"));
}

TEST_F(AreaMaps, LeadToAnyField) {
  tap("btn_open_map");
  pass(0.5);
  EXPECT_EQ(part("name 1250270").text(), "艮贞城");        // its own, not that of its lord
  tap("1250250");
  tap("focus_touch");
  pass(0.5);
  EXPECT_FALSE(isShow("DetailAreaMap"));
  EXPECT_TRUE(looksAt({250, 250}));

  showDialog("DetailAreaMap", 120, 80);                    // of another area: the middle is aimed at
  tap("focus_touch");
  pass(0.5);
  EXPECT_TRUE(looksAt({150, 50}));
  tap("btn_open_map");
  pass(0.5);
  running.touches.press(1, {150, 900});
  pass(kUpdate);
  running.touches.move(1, {350, 900});
  pass(kUpdate);
  lift();
  tap("focus_touch");                                      // moving the map aims at nothing
  pass(0.5);
  EXPECT_TRUE(looksAt({150, 50}));
}

TEST_F(AreaMaps, RememberWhetherPlayersShow) {
  const auto asked = [this] { return times("getAreaMap"); };
  const int before = asked();
  showDialog("DetailAreaMap", 255, 262);
  EXPECT_EQ(asked(), before + 1);
  tap("btn_show_player");
  EXPECT_FALSE(part("me").shown());
  showDialog("DetailAreaMap", 255, 262);
  EXPECT_EQ(asked(), before + 1);
  tap("btn_show_player");
  pass(0.2);
  EXPECT_EQ(asked(), before + 2);
  EXPECT_TRUE(part("me").shown());
  answer("getAreaMap", refuse("战火未息"));
  showDialog("DetailAreaMap", 255, 262);
  pass(0.2);
  tap("btn1");
  tap("btn_show_player");                                  // none came: he asks again
  pass(0.2);
  EXPECT_EQ(asked(), before + 4);
}

TEST_F(AreaMaps, LieOnThatOfTheWorld) {
  tap("btn_open_map");
  pass(0.5);
  tap("btn_world");
  pass(0.5);
  touch("a_9");                                            // kept by a boss
  EXPECT_TRUE(says("击杀世界BOSS张角，开启州城地图！"));
  tap("btn1");
  pass(0.3);
  touch("a_12");
  pass(0.5);
  EXPECT_FALSE(isShow("WorldMap"));
  EXPECT_EQ(text("name"), "并州");
  answer("getWorldMap", refuse("地图尚未绘成"));
  showDialog("WorldMap");
  pass(0.5);
  EXPECT_FALSE(isShow("WorldMap"));
  EXPECT_TRUE(says("地图尚未绘成"));
}

}  // namespace
