// What lives and calls in the city besides its buildings.
#include "engine/draw/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/battle/log.h"
#include "game/battle/sample.h"
#include "game/city/building_manager.h"
#include "game/city/new_building.h"
#include "game/city/patrol.h"
#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/config/screen.h"
#include "game/core/marks.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

class CityLife : public Stage {
 protected:
  std::string dustTime() const {                           // until there is more of it; nothing while some waits
    const Widget panel = part("stardust");
    return panel ? panel["lbl_time"].text() : "";
  }
};

TEST_F(CityLife, TheObservatoryGivesWhatItHasGathered) {
  enterCity();                                             // rich finds two portions there
  BuildingManager::gotoBuilding(BuildingType::HEROSTAR);
  pass(1);
  tap("bubble_new_20");
  pass(0.3);
  EXPECT_TRUE(says("收集10个星尘"));
  EXPECT_EQ(dustTime(), "");
  tap("bubble_new_20");
  pass(1.3);
  EXPECT_TRUE(says("收集20个星尘"));
  EXPECT_FALSE(part("bubble_new_20"));
  EXPECT_TRUE(dustTime().starts_with("00:39:"));

  passLong(2400);                                          // the next portion
  EXPECT_TRUE(part("bubble_new_20"));
  answer("gainObservatoryOutput", Json::array({0, "观星台正在修缮"}));
  tap("bubble_new_20");
  pass(0.3);
  EXPECT_TRUE(says("观星台正在修缮"));
  EXPECT_TRUE(part("bubble_new_20"));
}

TEST_F(CityLife, ABubbleWithoutAnActLeavesWithATap) {
  enterCity();
  const std::string bubble = fmt::format("bubble_new_{}", static_cast<int>(BuildingType::TAVERN));
  BuildingManager::gotoBuilding(BuildingType::TAVERN);
  pass(1);
  BuildingManager::add_BuildingBubble(BuildingType::TAVERN, "look/coin.png");
  pass(0.1);
  tap(bubble);
  EXPECT_FALSE(part(bubble));
}

TEST_F(CityLife, HintsFollowTheirReasonAndLeaveWithATap) {
  enterCity();
  std::string reason = "免费寻访", tapped;
  hint(session(), BuildingType::TAVERN, [&]() -> std::optional<Hint> {
    if (reason.empty()) return {};
    return Hint{reason, [&] { tapped = std::exchange(reason, ""); }};
  });
  const auto shown = [this] { return part("custom_tip_16") ? part("custom_tip_16")["text"].text() : ""; };
  pass(1.1);
  EXPECT_EQ(shown(), "免费寻访");
  reason = "位置空闲";
  pass(1);
  EXPECT_EQ(shown(), "位置空闲");
  BuildingManager::hideBuildingPos(BuildingType::TAVERN);  // it is still to come
  pass(1);
  EXPECT_EQ(shown(), "");
  BuildingManager::showBuildingPos(BuildingType::TAVERN);
  pass(1);
  tap("custom_tip_16");
  EXPECT_EQ(tapped + shown(), "位置空闲");
}

TEST_F(CityLife, BarracksShowThatTheyHireFasterForAWhile) {
  enterCity();
  const auto shows = [](int barracks) { return !BuildingManager::itemAt(barracks)["buff"].node()->children().empty(); };
  changing(InfoType::BUFF_SOLDIER_MILITARY) = Json::array({Json::map({{"type", 313}, {"ts", getSvcTime() + 5}})});
  pass(1.1);
  EXPECT_TRUE(shows(BuildingType::BARRACKS_FOOT) && shows(BuildingType::BARRACKS_MILITIA));
  pass(6);
  EXPECT_FALSE(shows(BuildingType::BARRACKS_FOOT) || shows(BuildingType::BARRACKS_MILITIA));
}

TEST_F(CityLife, SoldiersComeAsTheCityGrowsAndOneOfThemSpeaks) {
  const NodePtr city = layouts::make("City");
  running.scene()->add(city);
  const Widget map = Widget(city)["map"];
  bool menu = false;
  Patrol patrol(map, [&] { return menu; });
  const auto squads = [&] {
    int all = 0;
    for (const char* layer : {"soldier", "soldier2"})
      for (const NodePtr& squad : map[layer].node()->children()) all += squad->visible();
    return all;
  };
  const auto speaks = [&] { return map["bubble"]["text"].node()->shownInScene(); };
  pass(1);
  EXPECT_FALSE(speaks());
  constexpr struct {
    int wall, barracks, player, squads;
  } kCities[] = {{0, 0, 5, 4}, {1, 0, 5, 10}, {0, 0, 5, 10}, {1, 0, 6, 12}, {1, 3, 35, 14}, {1, 3, 36, 15}};   // with four townspeople
  for (const auto& [wall, barracks, player, count] : kCities) {
    patrol.grow(wall, barracks, player);
    EXPECT_EQ(squads(), count) << wall << " " << barracks << " " << player;
  }
  pass(0.1);
  EXPECT_TRUE(speaks());
  const NodePtr bubble = map["bubble"].node()->children().front();
  for (const float edge : {100.0f, WIN_SIZE().width - 100}) {        // his words stay whole
    map.node()->setPosition(map.node()->position() + Point{edge - bubble->parent()->toWorld(bubble->position()).x, 0});
    pass(0.1);
    EXPECT_GE(bubble->toWorld({}).x, 0);
    EXPECT_LE(bubble->toWorld({bubble->size().width, 0}).x, WIN_SIZE().width);
  }
  const Point before = map["bubble"]["text"].node()->toWorld({});
  const std::string line = map["bubble"]["text"].text();
  pass(14);
  EXPECT_TRUE(speaks());
  EXPECT_NE(map["bubble"]["text"].node()->toWorld({}), before);      // it goes with him
  pass(2);
  EXPECT_FALSE(speaks());
  pass(4);
  EXPECT_TRUE(speaks());
  menu = true;
  pass(0.1);
  EXPECT_FALSE(speaks());
  EXPECT_NE(map["bubble"]["text"].text(), line);
  city->remove();
}

TEST_F(CityLife, TheWallShowsWhetherItIsWhole) {
  answer("getWallbuildingInfo", Json::parse(R"([1, {"wall_blood": 0}, 0, 1])"));
  enterCity();
  const auto look = [this] { return part("building_14")["img_building"].as<Image>()->picture()->name(); };
  EXPECT_EQ(look(), "city/14-broken-high.png");
  const auto tell = [this](int isBroken) {
    EventCenter::dispatchEvent(EventName::WALL_UPDATE, Json::map({{"isBroken", isBroken}}));
    pass(kUpdate);
  };
  tell(0);
  EXPECT_EQ(look(), "city/14-high.png");
  tell(1);
  EXPECT_EQ(look(), "city/14-broken-high.png");
}

TEST_F(CityLife, AVillageBecomesACapital) {
  logIn("beginner");
  enterCity();
  const auto look = [this](const char* building) { return part(building)["img_building"].as<Image>()->picture()->name(); };
  EXPECT_EQ(look("building_10") + look("building_12") + look("building_21"), "city/10-low.pngcity/12-low.pngcity/21-low.png");
  EXPECT_TRUE(part("home5") && !part("home6"));            // the palace has five levels
  const auto between = [this] { return part("turret1").as<Image>()->picture()->name() + part("ne2").as<Image>()->picture()->name(); };
  EXPECT_EQ(between(), "city/tower-low.pngcity/wall-ne-low.png");
  GameUI::switchUI("MapModNext");
  PropertyInfo::setBuildingLvByType(BuildingType::PALACE, 20);
  GameUI::switchUI("City");
  const Widget air = part("map")["air"];
  const size_t before = air.node()->children().size();
  pass(0.4);                                               // until the dust has settled
  EXPECT_EQ(look("building_10") + look("building_12") + look("building_21"), "city/10-high.pngcity/12-high.pngcity/21-low.png");
  EXPECT_EQ(between(), "city/tower-high.pngcity/wall-ne-high.png");
  EXPECT_TRUE(part("home16"));
  EXPECT_GT(air.node()->children().size(), before);        // fireworks
  pass(5);
  GameUI::switchUI("MapModNext");
  GameUI::switchUI("City");
  pass(0.4);
  EXPECT_EQ(air.node()->children().size(), before);        // only when it has grown
}

TEST_F(CityLife, NewBuildingsFlyToTheirPlacesOneAfterAnother) {
  enterCity();
  std::string arrived;
  const auto add = [&](int pos, int type) { showNewBuilding(pos, type, [&arrived, pos] { arrived += fmt::format("{} ", pos); }); };
  add(BuildingType::HEROSTAR, BuildingType::HEROSTAR);
  add(301, BuildingType::FIELD_FOOD);
  add(4711, BuildingType::SHOP);                           // nothing stands there: nobody waits for it
  EXPECT_EQ(arrived, "4711 ");
  EXPECT_FALSE(part("building_20"));
  EXPECT_TRUE(says("获得新建筑 [观星台]"));
  tap("btn_get");
  pass(1.9);
  EXPECT_EQ(arrived, "4711 20 ");
  EXPECT_TRUE(part("building_20"));
  tap("btn_get");
  pass(1.9);
  EXPECT_EQ(arrived, "4711 20 301 ");
  EXPECT_TRUE(BuildingManager::itemAt(301).shown());
}

TEST_F(CityLife, IsNotDrawnAgainBelowADialogThatCoversIt) {
  enterCity();
  Canvas canvas;
  const auto drawings = [&] {
    int all = 0;
    for (int update = 0; update < 60; ++update, pass(kUpdate)) all += running.paint(canvas);
    return all;
  };
  EXPECT_GE(drawings(), 30);                               // endless movement rests at every second update
  GameUI::setAllVisible(false);
  EXPECT_EQ(drawings(), 1);

  VariantMark::M_FORCE_HIDE_GAMEUI.set();
  const auto showsAfterADialog = [] {
    EventCenter::dispatchEvent(EventName::DIALOG_CLOSE);
    return hostOf(Host::Main).getDialogByName("City")->root().shown();
  };
  EXPECT_FALSE(showsAfterADialog());
  VariantMark::M_FORCE_HIDE_GAMEUI.forget();
  EXPECT_TRUE(showsAfterADialog());
}

TEST_F(CityLife, WhatTheCampaignOpensWaitsForTheEndOfTheFight) {
  enterCity();
  const auto stands = [this](int pos) { return static_cast<bool>(part(fmt::format("building_{}", pos))); };
  push(42, R"([{"building_pos": 20, "building_type": 20}])");
  EXPECT_FALSE(stands(BuildingType::HEROSTAR));            // first he is told
  tap("btn_get");
  pass(3);
  VariantMark::blockAutoShow.set();
  push(42, R"([{"building_pos": 13, "building_type": 13}, {"building_pos": 103, "building_type": 1}])");
  pass(1);
  EXPECT_TRUE(stands(BuildingType::HEROSTAR) && stands(BuildingType::WAREHOUSE));
  EXPECT_TRUE(VariantMark::M_PVE_UNLOCK_BUILDING.flag());
  EventCenter::dispatchEvent(EventName::BATTLE_CLOSE);
  pass(0.1);
  EXPECT_FALSE(stands(BuildingType::WAREHOUSE) || VariantMark::M_PVE_UNLOCK_BUILDING.flag());
  for (int card = 0; card < 2; ++card) tap("btn_get"), pass(2.5);
  EXPECT_TRUE(stands(BuildingType::WAREHOUSE));

  showNewBuilding(BuildingType::HEROSTAR, BuildingType::HEROSTAR);         // a card that shows already waits as well
  EXPECT_TRUE(says("获得新建筑"));
  showBattle(sampleFight());
  pass(0.2);
  tap("btn_go");
  pass(0.2);
  EXPECT_FALSE(says("获得新建筑"));
  tap("btn_quick");
  pass(0.2);
  tap("BattleAfter");
  pass(0.2);
  EXPECT_TRUE(says("获得新建筑"));
}

TEST_F(CityLife, BuildingsThatATaskOpensStayHiddenUntilThen) {
  enterCity();
  constexpr int kShop = BuildingType::SHOP, kField = 301;
  const auto hidden = [this] {                             // once the city has looked for new ones
    EventCenter::dispatchEvent(EventName::PLAYER_LV_UP, Json::map({{"lv", 126}}));
    pass(0.5);
    return !BuildingManager::itemAt(kShop).shown() && !BuildingManager::itemAt(kField).shown();
  };
  push(41, R"([{"building_pos": 17}, {"building_pos": 301}])");
  EXPECT_TRUE(hidden());
  push(41, "[]");
  for (const int pos : {kShop, kField}) BuildingManager::showBuildingPos(pos);
  EXPECT_FALSE(hidden());
}

}  // namespace
