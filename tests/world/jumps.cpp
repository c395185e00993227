// Taps on the map, and the ways to other places.
#include "game/core/server_time.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/ui/chat_text.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/territory.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

class MapTaps : public Stage {
 protected:
  MapTaps() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.3);
    takeLog();
  }
  void tapField(Point field) {
    running.touches.press(1, World::plane().node()->toWorld(kPlane.toScreen(field)));
    pass(kUpdate);
    running.touches.lift(1);
    pass(0.1);
  }
  void stands(std::string_view land) {                     // at 255, 260, and nothing else
    answer("getLocalMapByPos", [land = std::string(land)](const Json&) {
      Json row = Json::parse(land);
      for (const auto& [field, value] : {std::pair{"pos_x", 255}, {"pos_y", 260}, {"castle_id", 1255260}}) row.set(field, value);
      return Json::array({1, Json::array({row})});
    });
    World::refresh();
    pass(0.1);
  }
  bool isMarked(int64_t castleId) const { return static_cast<bool>(overlays::find("upper_left", castleId)); }
};

TEST_F(MapTaps, LeadToWhatStandsThere) {
  const std::pair<const char*, const char*> kWays[] = {{R"({"land_type": 201, "land_lv": 3})", "SetAtkInfo "},
                                                       {R"({"land_type": 303, "land_lv": 3})", "ModAtkRes "},
                                                       {R"({"land_type": 10001, "land_lv": 3})", "CastleInfoWindow "},
                                                       {R"({"land_type": 1001, "land_lv": 3})", "CastleInfoWindow "},
                                                       {R"({"land_type": 1301, "land_lv": 3})", "CheckCstInfo "},
                                                       {R"({"land_type": 1201, "land_lv": 5})", "CheckCstInfo "},
                                                       {R"({"land_type": 501})", "MysPlace "}};
  answer("getResLandDetail", ok());
  for (const auto& [land, dialog] : kWays) {
    SCOPED_TRACE(land);
    stands(land);
    tapField({254.6f, 260.4f});
    EXPECT_TRUE(isMarked(1255260));
    pass(3);
    const Point middle = World::landAt({255, 260})->middle();
    EXPECT_NEAR(World::centre().x, middle.x, 0.06);
    EXPECT_NEAR(World::centre().y, middle.y, 0.06);
    EXPECT_EQ(opened(), dialog);
    hostOf(Host::Info).closeAllDialog();                   // the local game knows nothing of it
  }
  tapField({256, 261});                                    // an empty field
  EXPECT_TRUE(isMarked(1256261) && !isMarked(1255260));
  EXPECT_EQ(opened(), "CastleInfoWindow ");
  EXPECT_FALSE(isMarked(1256261));
}

TEST_F(MapTaps, AreNewerThanTheLateAnswerToAJump) {
  bool hasArrived = false;
  stands(R"({"land_type": 1001, "land_lv": 3})");
  server.answerLate(1);
  World::jump({256, 261}, [&] { hasArrived = true; });
  pass(0.3);
  tapField({254.6f, 260.4f});
  pass(2);
  EXPECT_TRUE(hasArrived);
  EXPECT_TRUE(isMarked(1255260) && !isMarked(1256261));
  EXPECT_EQ(opened(), "CastleInfoWindow ");
}

TEST_F(MapTaps, FindWhatTheServerTellsOfLate) {
  server.answerLate(1);
  World::jump({250, 230});
  pass(0.3);
  tapField({251, 231});                                    // of a town that he can't see yet
  EXPECT_TRUE(isMarked(1251231));
  pass(2);
  EXPECT_TRUE(isMarked(1250230) && !isMarked(1251231));
  EXPECT_EQ(opened(), "CastleInfoWindow ");
}

TEST_F(MapTaps, OpenNothingThatHasComeLater) {
  for (const char* land : {R"({"land_type": 201, "land_lv": 3})", R"({"land_type": 1001, "land_lv": 3})"}) {
    SCOPED_TRACE(land);
    answer("getLocalMapByPos", ok(Json::array()));
    World::refresh();
    pass(0.1);
    tapField({255, 260});
    stands(land);
    EXPECT_TRUE(World::landAt({255, 260}));
    EXPECT_TRUE(part("pnl_empty")) << "it told of an empty field";
    EXPECT_EQ(opened(), "CastleInfoWindow ");
  }
}

TEST_F(MapTaps, StayWhenTheirFingerWasThereBeforeTheJump) {
  answer("getLocalMapByPos", ok(Json::array()));
  server.answerLate(1);
  running.touches.press(1, World::plane().node()->toWorld(kPlane.toScreen(World::centre() + Point{-2, 0})));
  pass(kUpdate);
  World::jump({250, 230});
  running.touches.lift(1);
  pass(2);
  EXPECT_TRUE(isMarked(1248230) && !isMarked(1250230));
  EXPECT_EQ(opened(), "CastleInfoWindow ");
}

TEST_F(MapTaps, TellHowLongALandIsSafe) {
  stands(fmt::format(R"({{"land_type": 1101, "land_lv": 3, "protect_ts": {}}})", getSvcTime() + 65));
  tapField({256, 261});                                    // another of its fields
  EXPECT_TRUE(says("保护时间:1分钟"));
  EXPECT_FALSE(overlays::find("name", 1255260).shown());
  const int asked = times("getLocalMapByPos");
  pass(67);
  EXPECT_FALSE(says("保护时间"));
  EXPECT_EQ(times("getLocalMapByPos"), asked + 1);
}

TEST_F(MapTaps, JumpOnlyIntoOpenAreas) {
  const Point start = World::centre();
  std::string done;
  World::jump({150, 350}, [&] { done += "closed "; });     // a boss of the world keeps it
  EXPECT_TRUE(says("尚未开放"));
  World::jump({0, 250}, [&] { done += "outside "; });
  pass(0.1);
  EXPECT_TRUE(says("坐标超出搜索范围"));
  EXPECT_EQ(World::centre(), start);
  World::jump({50, 50}, [&] { done += "first "; });
  World::jump({444, 444}, [&] { done += "second "; });
  pass(0.3);
  EXPECT_EQ(done, "second ");
  EXPECT_EQ(World::centre(), (Point{444, 444}));
  EXPECT_TRUE(isMarked(1444444) && !isMarked(1050050));
  EXPECT_EQ(opened(), "");
}

TEST_F(MapTaps, ComeFromAnywhereBehindClouds) {
  GameUI::switchUI("City");
  showDialog("Storage");
  delegateMsg2("#P[1001,1500]#").front().tap();            // of another world
  pass(1);
  EXPECT_FALSE(isShow("Storage"));
  EXPECT_EQ(GameUI::getCurUIName(), "City");
  showDialog("Storage");
  GameUI::switchToWorldCastle(1262264, true);
  pass(0.3);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
  pass(0.6);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  EXPECT_FALSE(isShow("Storage"));
  EXPECT_EQ(World::centre(), (Point{262, 264}));
  GameUI::switchUI("City");
  push(19, 1250260);                                       // the server has moved his castle
  EXPECT_EQ(Uinfo::getCastleId().whole(), 1250260);
  tap("btn_yes");
  pass(1);
  EXPECT_EQ(World::centre(), (Point{250, 260}));
}

TEST_F(Stage, StatesHoldTheEmptyFieldsOfTheCentreInAnImperialSeason) {
  logIn("season");
  enterCity();
  tap("BtnOk");                                            // of the season's news
  GameUI::switchUI("MapModNext");
  pass(0.3);
  Land empty;
  for (const Land& land : World::lands())
    if (land.type() == LandType::OPEN && land.owner() == Uinfo::getUState()) empty = land;
  ASSERT_TRUE(empty.row);
  takeLog();
  World::choose(empty.spot());
  EXPECT_EQ(opened(), "CastleInfoWindow ");
  const std::vector<Spot> around = fieldsAround({empty.spot()});
  const auto free = std::ranges::find_if(around, [](Spot spot) { return !World::landAt(spot); });
  ASSERT_NE(free, around.end());
  World::jump(*free);                                      // his state could take it
  pass(0.5);
  EXPECT_EQ(opened(), "CastleInfoWindow ");
}

}  // namespace
