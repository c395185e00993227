// The city as its player sees it.
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/loading_bar.h"
#include "game/city/building_manager.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

class CityTest : public Stage {
 protected:
  void show(std::initializer_list<std::pair<int, int>> buildings) { // types and levels
    Json list = Json::array();
    for (const auto& [type, level] : buildings) list.add(Json::map({{"building_type", type}, {"building_pos", type}, {"building_level", level}}));
    changing(InfoType::BUILDING) = list;
    GameUI::switchUI("MapModNext");
    GameUI::switchUI("City");
    pass(0.1);
  }
  std::string plate(int building) const {                  // its digits, by their pictures
    const Widget name = part(fmt::format("name_{}", building));
    std::string digits = name ? "" : "hidden";
    for (const char* digit : {"Image_lv_2", "Image_lv_1"})
      if (name && name["level"].shown() && name[digit].shown()) digits += name[digit].as<Image>()->picture()->name().substr(18, 2);
    return digits;
  }
  bool stands(int building) const {
    const Widget item = part(fmt::format("building_{}", building));
    return item && item["img_building"].shown();
  }
};

TEST_F(CityTest, ShowsWhatStandsThereAndHowHighItIs) {
  using namespace BuildingType;
  show({{PALACE, 10}, {LIBRARY, 7}, {TAVERN, 5}, {SHOP, 0}, {HELP, 1}, {4711, 3}});
  EXPECT_EQ(plate(PALACE) + "|" + plate(LIBRARY) + "|" + plate(TAVERN) + "|" + plate(HELP), "0100|07||");
  EXPECT_TRUE(stands(PALACE) && stands(HELP) && part("default_wall"));
  EXPECT_FALSE(stands(SHOP) || part("building_4711"));

  show({{PALACE, 11}, {LIBRARY, 0}, {SHOP, 1}, {HELP, 1}, {MARKET, 0}, {WALL, 12}});
  EXPECT_EQ(plate(PALACE) + "|" + plate(LIBRARY) + "|" + plate(WALL) + "|" + plate(HELP), "0101||1112|hidden");
  EXPECT_TRUE(stands(SHOP));
  EXPECT_FALSE(stands(LIBRARY) || stands(HELP) || part("default_wall"));
}

TEST_F(CityTest, LeavesOutABuildingThatANewerServerInvents) {
  constexpr int kNew = 4711;
  ConfigData::take(Json::map({{"cfg_name", Json::array({Json::map({{"type", "building"}, {"id", kNew}, {"name", "new"}})})}}));
  std::optional<Errors::Harm> harm;
  Errors::setHandler([&](std::string_view, std::string_view, Errors::Harm done) { harm = done; });
  show({{kNew, 3}, {BuildingType::PALACE, 10}});
  EXPECT_EQ(harm, Errors::Harm::Slight);
  EXPECT_TRUE(stands(BuildingType::PALACE) && !part("building_4711"));
}

TEST_F(CityTest, ShowsWhatHasGrownWhileTheDeviceSlept) {
  enterCity();
  tap("auto_build");
  pass(0.5);
  EXPECT_EQ(part("auto_build")["lbl_state"].text(), "建造中");
  asPlayer([](server::Player& player) { player.set("buildings", std::to_string(BuildingType::LIBRARY), 30); });
  Time::advance(30 * 3600);
  pass(3);
  EXPECT_EQ(plate(BuildingType::LIBRARY), "0300");
  EXPECT_FALSE(part("auto_build")) << "all that it may build stands";
}

TEST_F(CityTest, ShowsWhatIsBuiltAndMadeUntilItIsDone) {
  using namespace BuildingType;
  show({{LIBRARY, 7}, {SHOP, 0}});
  const auto tell = [this](Event event, std::string_view detail) {
    EventCenter::dispatchEvent(event, Json::parse(detail));
    pass(kUpdate);
  };
  const auto tick = [&](Event event, int pos, int64_t left) { tell(event, fmt::format(R"({{"buildingPos": {}, "leftTime": {}}})", pos, left)); };
  const auto row = [](int type, int level) {
    return fmt::format(R"({{"building_pos": {0}, "building_type": {0}, "building_level": {1}, "finish_left_ts": 90061}})", type, level);
  };
  const auto works = [this](int pos) {                     // the time that is left, and how far it is
    const Widget panel = part(fmt::format("state_{}", pos));
    return panel ? fmt::format("{} {:.0f}", panel["lbl_time"].text(), panel["pb"].as<LoadingBar>()->percent()) : "";
  };

  const int64_t need = ConfigData::row("lv_building", SHOP, 1)["need_time"].whole();
  ASSERT_EQ(need % 2, 0);
  tick(EventName::BUILDING_TIME_UPDATE, SHOP, need / 2);
  EXPECT_EQ(works(SHOP), timeText(need / 2, TimeText::HourClock) + " 50");
  tick(EventName::BUILDING_TIME_UPDATE, SHOP, -1);
  EXPECT_EQ(works(SHOP), "00:00:00 100");
  EXPECT_FALSE(stands(SHOP));
  tell(EventName::BUILDING_FINISH, row(SHOP, 1));
  EXPECT_TRUE(stands(SHOP));
  EXPECT_EQ(works(SHOP), "");
  EXPECT_TRUE(says("商店建造完成！"));

  tell(EventName::PRODUCE_UPDATE, R"({"buildingPos": 11, "type": "tech_1", "leftTime": 61.5})");
  EXPECT_TRUE(works(LIBRARY).starts_with("00:01:01"));
  tell(EventName::PRODUCE_FINISH, R"({"buildingPos": 11, "type": "tech_1"})");
  EXPECT_EQ(works(LIBRARY), "");
  tell(EventName::DELETE_START, row(LIBRARY, 7));
  EXPECT_EQ(works(LIBRARY), "25:01:01 0");
  tell(EventName::PRODUCE_UPDATE, R"({"buildingPos": 11, "type": "tech_1", "leftTime": 5})");
  EXPECT_EQ(works(LIBRARY), "25:01:01 0");
  tell(EventName::DELETE_FINISH, row(LIBRARY, 0));
  EXPECT_FALSE(stands(LIBRARY));
  EXPECT_EQ(plate(LIBRARY), "");
  tell(EventName::BUILDING_START, row(LIBRARY, 9));        // while the device slept it was raised to that
  EXPECT_TRUE(stands(LIBRARY));
  EXPECT_EQ(plate(LIBRARY) + works(LIBRARY).substr(0, 9), "0925:01:01 ");

  tell(EventName::BUILDING_START, row(101, 1));            // a field
  EXPECT_TRUE(takeErrors().empty());
  tell(EventName::BUILDING_START, row(PALACE, 1));
  EXPECT_EQ(takeErrors().size(), 1U);
}

TEST_F(CityTest, CollectsByATapWhatIsReady) {
  show({{BuildingType::BARRACKS_ARCHER, 7}});
  const Json row = Json::map({{"buildingPos", 22}, {"type", "camp_2"}});
  for (int time = 0; time < 2; ++time) EventCenter::dispatchEvent(EventName::PRODUCE_FINISH, row);
  ASSERT_TRUE(part("harvest"));
  takeLog();
  const Size sign = part("harvest").size();
  running.touches.press(1, part("harvest").node()->toWorld({sign.width / 2, sign.height - 10}));        // above the roof
  running.touches.lift(1);
  pass(0.2);
  EXPECT_EQ(times("gainSoldiers"), 1);
  EXPECT_FALSE(part("harvest"));
  for (const std::string& line : takeLog()) EXPECT_EQ(line.find("SoldierEmploy"), line.npos);
  EventCenter::dispatchEvent(EventName::PRODUCE_FINAL_END, row);
  tap("building_22");
  pass(0.2);
  EXPECT_EQ(times("gainSoldiers"), 1);
}

TEST_F(CityTest, PresentsNewBuildingsOnce) {
  using namespace EventName;
  show({{BuildingType::PALACE, 7}});
  std::string heard;
  int fields = 0;
  session().on(INVOKE_NOT_TASK_GUIDE, [&](const Json& guide) { heard += "guide to " + guide["lpParam"].text() + ", "; });
  session().on(BUILDING_UNLOCK, [&](const Json& row) {
    BuildingManager::isResourceFiled(row["building_pos"].whole()) ? void(++fields) : void(heard += "new " + row["building_type"].text());
  });
  for (int level = 8; level <= 9; ++level) {               // rich has them all
    EventCenter::dispatchEvent(PLAYER_LV_UP, Json::map({{"lv", level}}));
    pass(0.3);
  }
  EXPECT_FALSE(stands(BuildingType::HEROSTAR));            // first he is told
  tap("btn_get");
  pass(2);
  EXPECT_TRUE(stands(BuildingType::HEROSTAR));
  EXPECT_EQ(heard, "guide to 15, new 20");
  EXPECT_EQ(fields, 64);
}

class CityCamera : public CityTest {
 protected:
  void SetUp() override {                                  // in full size
    show({{BuildingType::LIBRARY, 7}});
    map()->setScale(1);
    show({{BuildingType::LIBRARY, 7}});
  }
  NodePtr map() const { return part("map").node(); }
  // Two fingers on the map, so far apart, then so far; they stay down.
  void spread(float before, float after) {
    const auto move = [&](float apart, auto how) {
      for (const int side : {-1, 1}) how(side + 2, Point{375 + apart / 2 * static_cast<float>(side), 667});
      pass(kUpdate);
    };
    move(before, [&](int finger, Point at) { running.touches.press(finger, at); });
    move(after, [&](int finger, Point at) { running.touches.move(finger, at); });
  }
  void release() {
    for (const int finger : {1, 3}) running.touches.lift(finger);
    pass(1);
  }
};

TEST_F(CityCamera, FollowsTheFingerGlidesOnAndStopsAtTheEdges) {
  const Point start = map()->position();
  EXPECT_EQ(start, (Point{-997, -637}));
  drag("building_11", {80, -40});
  EXPECT_EQ(map()->position(), start + (Point{80, -40}));
  pass(0.2);
  const float later = map()->position().x;
  EXPECT_GT(later, start.x + 80);
  press("map");                                            // a finger stops it
  EXPECT_EQ(map()->position().x, later);
  lift();
  pass(0.2);
  EXPECT_EQ(map()->position().x, later);
  drag("building_11", {5000, 5000});
  pass(1);
  EXPECT_EQ(map()->position(), (Point{0, 100}));
  drag("map", {-9000, -9000});
  pass(1);
  EXPECT_EQ(map()->position(), (Point{750 - 3400, 1334 - 2300}));
}

TEST_F(CityCamera, BringsTheTappedBuildingBelowTheMessagesAndOpensIt) {
  show({{BuildingType::LIBRARY, 7}, {BuildingType::BARRACKS_MILITIA, 0}, {BuildingType::PALACE, 0}});
  const auto opens = [&](const char* building) {
    opened();
    tap(building);
    return opened();
  };
  EXPECT_EQ(opens("building_11"), "");                     // its menu
  pass(1);
  EXPECT_EQ(map()->position(), (Point{375 - 1407, 577 - 1290}));
  EXPECT_EQ(opens("btn_up"), "ModUpgrade ");
  tap("building_11");
  EXPECT_EQ(opens("btn_in"), "ModTech ");
  tap("building_11");
  EXPECT_TRUE(part("btn_in"));
  tap("building_11");
  EXPECT_FALSE(part("btn_in"));
  EXPECT_TRUE(opens("building_10").ends_with("ModUpgrade "));
  pass(1);
  EXPECT_EQ(map()->position(), (Point{375 - 1130, 1334 - 2300}));         // the edge is near
  drag("map", {-500, 0});
  pass(1);
  tap("building_27");
  EXPECT_TRUE(isShow("BuildingSelect"));
  DialogManager.closeAllDialog();
  pass(1);
  drag("building_27", {40, 0});
  spread(200, 201);
  release();
  EXPECT_EQ(opened(), "");
}

TEST_F(CityCamera, ZoomsAroundTheMiddleOfTheWindow) {
  const Point middle = map()->toLocal({375, 667});
  constexpr struct {
    float before, after, scale;
  } kPinches[] = {{200, 270, 1.175f}, {270, 200, 0.79f}, {100, 700, 1.35f}, {700, 100, 0.58f}};
  for (const auto& [before, after, scale] : kPinches) {
    map()->setScale(1);
    map()->setPosition({-997, -637});
    spread(before, after);
    EXPECT_NEAR(map()->scale().x, scale, 0.001) << before << " to " << after;
    if (scale > 0.7) EXPECT_NEAR(map()->toLocal({375, 667}).x, middle.x, 0.1);
    release();
    EXPECT_NEAR(map()->scale().x, scale, 0.001);
  }
  map()->setScale(1);
  running.touches.wheel({375, 667}, -1);
  pass(0.3);
  EXPECT_NEAR(map()->scale().x, 0.88, 0.001);
  for (const double seconds : {0.1, 0.3}) {                // the second before the first has done
    running.touches.wheel({375, 667}, 1);
    pass(seconds);
  }
  EXPECT_NEAR(map()->scale().x, 1.1, 0.001);

  map()->setScale(1);
  SetUp();
  const Point first = map()->toLocal({375, 667});
  map()->setScale(1.3f);
  SetUp();                                                 // he has been out, and looks at the same place
  EXPECT_NEAR(map()->toLocal({375, 667}).x, first.x, 0.1);
  EXPECT_NEAR(map()->toLocal({375, 667}).y, first.y, 0.1);
}

TEST_F(CityCamera, LeavesOutANameThatWouldBeCutOff) {
  const auto name = part("name_11")["Image_1"].node();
  for (const float beside : {0.0f, 500.0f, 0.0f}) {
    map()->setPosition({-997 - beside, -637});
    pass(0.4);
    EXPECT_EQ(name->opacity(), beside > 0 ? 0 : 255);
  }
}

TEST_F(CityCamera, SettlesOnALevelOnAndroid) {
  machine().kind = "android";
  constexpr struct {
    float apart, scale;
  } kEnds[] = {{220, 1}, {300, 1.5f}, {160, 1}, {140, 0.7f}, {50, 0.7f}};
  for (const auto& [apart, scale] : kEnds) {
    map()->setScale(1);
    spread(200, apart);
    release();
    EXPECT_NEAR(map()->scale().x, scale, 0.001) << apart;
  }
}

}  // namespace
