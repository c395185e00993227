// What stands on the map: records, names, sizes, and how they come and go.
#include "game/world/lands.h"

#include "engine/time.h"
#include "game/bars/main_btn_bar.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/land_look.h"
#include "game/world/land_question.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/terrain.h"
#include "game/world/world.h"
#include "server/changes.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/town_window.h"
#include "server/commands/world/towns.h"
#include "tests/stage.h"

namespace {

Land land(std::string_view json) { return {Json::parse(json)}; }

TEST_F(Stage, LandsHaveTheirNamesAndSizes) {
  const struct {
    const char *row, *title;
    int side;
  } kLands[] = {
      {R"({"land_type": 10001, "land_lv": 27, "castle_name": "关山月"})", "Lv.27 关山月", 1},
      {R"({"land_type": 1001, "land_lv": 10, "castle_name2": "县城"})", "Lv.10 县城", 1},
      {R"({"land_type": 1001, "land_lv": 9, "castle_name2": "郡城"})", "Lv.9 郡城", 2},
      {R"({"land_type": 1001, "land_lv": 25, "castle_name2": "皇城"})", "Lv.25 皇城", 1},
      {R"({"land_type": 1101, "land_lv": 0})", "名城遗迹", 2},
      {R"({"land_type": 5101, "land_lv": 3, "state": 1, "state_owner": 1, "castle_name2": "乾元城", "new_inner_castle_lv": {"castle_lv": 5}})",
       "Lv.5 乾元城", 2},
      {R"({"land_type": 1201, "land_lv": 5})", "Lv.5 洛阳", 3},
      {R"({"land_type": 201, "land_lv": 7})", "Lv.7 流寇", 1},
      {R"({"land_type": 211, "land_lv": 3})", "高级黄巾军", 1},
      {R"({"land_type": 221, "land_lv": 4})", "点兵统领", 1},
      {R"({"land_type": 253, "land_lv": 2})", "Lv.2 刀疤客", 1},
      {R"({"land_type": 302, "land_lv": 4})", "Lv.4 林地", 1},
      {R"({"land_type": 302, "land_lv": 4, "is_battle": 2, "state": 2, "in_res_uname": "白云"})", "[蜀]白云", 1},
      {R"({"land_type": 311, "land_lv": 4})", "银币遗迹", 1},
  };
  for (const auto& [row, title, side] : kLands) {
    SCOPED_TRACE(row);
    const Land each = land(row);
    EXPECT_EQ(titleOf(each), title);
    EXPECT_EQ(each.side(), side);
    EXPECT_EQ(each.fields().size(), static_cast<size_t>(side * side));
    EXPECT_GT(landLook(each)->size().width, 0);
  }
  EXPECT_EQ(landKind(4711).group, LandKind::Group::Unknown);
}

TEST_F(Stage, CastlesStandOnAllButWater) {
  server::Player player{1, "beginner"};
  const server::Realm realm{player};
  std::optional<Spot> hill;
  for (Spot spot{101, 41}; spot.x < 160; ++spot.x)
    for (spot.y = 41; spot.y < 100; ++spot.y) {
      const Terrain ground = terrain(spot);
      if (ground.lake || ground.river)
        EXPECT_FALSE(realm.takesCastle(spot));
      else if (ground.growth >= Terrain::Growth::Hill && realm.takesCastle(spot))
        hill = spot;
    }
  ASSERT_TRUE(hill);
  server::changeLand(player, *hill, Json::map({{"land_type", LandType::NOTHING}}), player.now() + 1800);   // a camp was beaten there
  player.set("getPlayerInfo", "castle_id", hill->castleId());
  EXPECT_EQ(server::Realm{player}.at(*hill)["land_type"].whole(), LandType::CASTLE);
}

TEST_F(Stage, NothingStandsAboveACastleOrUnderItsName) {
  server::Player everybody{0, "everybody"}, player{1, "rich"};
  player.everybody = &everybody;
  const server::Realm realm{player};
  for (const Json& place : realm.places())
    if (const Land castle{place}; castle.type() == LandType::CASTLE)
      for (const Spot way : {Spot{-1, 1}, {1, -1}}) EXPECT_FALSE(realm.at(castle.spot() + way)) << castle.name();
}

TEST_F(Stage, GatherersAndLordsLeaveWhenTheirTimeIsOver) {
  server::Player player{1, "beginner"};
  const auto taken = [&player] {
    const server::Realm realm{player};
    std::set<int64_t> all;
    for (Spot spot{101, 41}; spot.x < 160; ++spot.x)
      for (spot.y = 41; spot.y < 100; ++spot.y)
        if (Land{realm.at(spot)}.isGathered()) all.insert(spot.castleId());
    return all;
  };
  constexpr Spot kTown{250, 270};
  server::keepTown(player, kTown, Json::map({{"state", 1}, {"cqr_uid", 1001}, {"lord", "听雨"}, {"term_ts", player.now() + 7200}}));
  const std::set<int64_t> before = taken();
  EXPECT_TRUE(server::hasLord(server::landAt(player, kTown.castleId())));
  Time::advance(3 * 3600);
  const std::set<int64_t> after = taken();
  EXPECT_FALSE(server::hasLord(server::landAt(player, kTown.castleId())));
  EXPECT_FALSE(std::ranges::includes(after, before));
  EXPECT_FALSE(std::ranges::includes(before, after));
}

TEST_F(Stage, TownsAreFreeWhenTheTermThatTheyShowEnds) {
  server::Player everybody{0, "everybody"}, player{1, "beginner"};
  player.everybody = &everybody;
  const Json places = server::Realm{player}.places();
  const auto town =
      std::ranges::find_if(places, [](const Json& place) { return place["land_type"].whole() == LandType::TOWN && server::hasLord({place}); });
  ASSERT_NE(town, places.end());
  const Json id = (*town)["castle_id"];
  const int64_t left = server::townRecord(player, server::landAt(player, id))["term_ts"].whole() - player.now();
  Time::advance(static_cast<double>(left - 1));
  EXPECT_TRUE(server::hasLord(server::landAt(player, id)));
  Time::advance(1);
  EXPECT_FALSE(server::hasLord(server::landAt(player, id)));
}

TEST_F(Stage, TownsGetTheirNamesFromTheConfiguration) {
  const std::vector<Land> all = readLands(Json::parse(R"([
    {"land_type": 1100}, {"land_type": 1000}, {"land_type": 1000},
    {"land_type": 1001, "pos_x": 120, "pos_y": 80, "castle_name2": "?"},
    {"land_type": 1101, "pos_x": 250, "pos_y": 270, "castle_name": "新名", "castle_name2": ""},
    {"land_type": 1101, "pos_x": 251, "pos_y": 270, "castle_name": "远方"}])"));
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all[0].row["castle_name2"].text(), "广牧");
  EXPECT_EQ(all[1].row["castle_name"].text(), "新名");
  EXPECT_EQ(all[1].row["castle_name2"].text(), "艮贞城");
  EXPECT_EQ(all[2].row["castle_name"].text(), "远方");
}

TEST(Lands, OnlyWhatHasChangedIsBuiltAnew) {
  const LandMap standing{{1, land(R"({"land_lv": 1})")}, {2, land(R"({"land_lv": 2})")}, {3, land(R"({"land_lv": 3})")}};
  const LandMap wanted{{2, land(R"({"land_lv": 2})")}, {3, land(R"({"land_lv": 4})")}, {5, land(R"({"land_lv": 5})")}};
  const LandChange change = changeOf(standing, wanted);
  EXPECT_EQ(change.gone, (std::vector<int64_t>{1, 3}));
  EXPECT_EQ(change.fresh, (std::vector<int64_t>{3, 5}));
}

TEST_F(Stage, TheMapKnowsAllFieldsBeforeTheyComeIntoSight) {
  const std::vector<Spot> asked = Lands::around({250.3f, 250.8f});
  const Size window = WIN_SIZE();
  for (const Point centre : {Point{253.3f, 253.8f}, {247.3f, 253.8f}, {253.3f, 247.8f}, {247.3f, 247.8f}})
    for (int x = 230; x <= 270; ++x)
      for (int y = 230; y <= 270; ++y) {
        const Point away = kPlane.toScreen({static_cast<float>(x), static_cast<float>(y)}) - kPlane.toScreen(centre);
        if (std::abs(away.x) < window.width / 2 + 136 && std::abs(away.y) < window.height / 2 + 68)
          EXPECT_TRUE(std::ranges::count(asked, Spot{x, y})) << x << " " << y;
      }
  for (const Spot spot : Lands::around({2, 499})) EXPECT_TRUE(spot.x >= 1 && spot.y <= 500);
}

TEST_F(Stage, NobodyLivesInWater) {
  server::Player player{1, "rich"};
  const server::Realm realm{player};
  int found = 0;
  for (int x = 225; x <= 265; ++x)
    for (int y = 225; y <= 265; ++y)
      if (const Land here{realm.at({x, y})}; here.row) {
        ++found;
        EXPECT_FALSE(terrain({x, y}).lake || terrain({x, y}).river) << x << " " << y;
      }
  EXPECT_GT(found, 100);
  for (const Json& place : realm.places()) EXPECT_FALSE(terrain(Land{place}.spot()).lake) << place.write();
}

class MapLands : public Stage {
 protected:
  MapLands() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.3);
  }
};

TEST_F(MapLands, ComeWithTheView) {
  EXPECT_TRUE(says("Lv.26 山河主人"));
  const int asked = times("getLocalMapByPos");
  drag("touch", {-136 * 2.5f, 68 * 2.5f});
  EXPECT_EQ(times("getLocalMapByPos"), asked);
  answer("getLocalMapByPos", Json());                      // it doesn't answer any more: what has been told stays
  drag("touch", {-136, 68});
  EXPECT_GT(times("getLocalMapByPos"), asked);
  EXPECT_TRUE(says("Lv.26 山河主人"));
  drag("touch", {-136 * 6, 68 * 6});
  pass(2);
  EXPECT_FALSE(says("Lv.26 山河主人"));
}

TEST_F(MapLands, HideTheirNamesBelowBars) {
  const auto opacity = [] { return overlays::find("name", Spot{255, 262}.castleId()).node()->opacity(); };
  pass(0.4);
  EXPECT_EQ(opacity(), 255);
  World::jump({251, 266});                                 // it lies under the main buttons now
  pass(0.6);
  EXPECT_EQ(opacity(), 0);
}

TEST_F(MapLands, TellWhatAPushChanges) {
  const Spot home{255, 262};
  ASSERT_TRUE(World::landAt(home));
  answer("getLocalMapByPos", [](const Json&) {
    return Json::parse(
        R"([1, [{"pos_x": 255, "pos_y": 262, "castle_id": 1255262, "land_type": 10001, "land_lv": 27, "state": 1, "castle_name": "新名"}]])");
  });
  push(5);
  pass(0.2);
  EXPECT_TRUE(says("Lv.27 新名"));
  EXPECT_EQ(World::lands().size(), 1u);
  for (const auto& [push, asks] : {std::pair{6, 0}, {5, 1}}) {           // the first is for the small map, unless nobody looks
    const int asked = times("getLocalMapByPos");
    this->push(push), pass(0.2);
    EXPECT_EQ(times("getLocalMapByPos"), asked + asks);
    GameUI::switchUI("City");
    this->push(push), pass(0.2);
    GameUI::switchUI("MapModNext"), pass(0.2);
    EXPECT_EQ(times("getLocalMapByPos"), asked + asks + 1);
  }
}

TEST_F(Stage, HisCastleShowsWhatHeHasMadeOfIt) {
  logIn("season");
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(0.3);
  EXPECT_TRUE(overlays::find("season flag", Uinfo::getCastleId()));
  GameUI::switchUI("City");
  ask(session(), Request("setNewInnerFlag", 0));
  ask(session(), Request("setCitySkin", 10));
  ask(session(), Request("changeUserNameOnly", "青山客", 2));
  pass(0.3);
  GameUI::switchUI("MapModNext");
  pass(0.3);
  const Land* const castle = World::landAt(Spot::of(Uinfo::getCastleId()));
  ASSERT_TRUE(castle);
  EXPECT_EQ(castle->row["city_skin"].whole(), 10);
  EXPECT_TRUE(titleOf(*castle).ends_with("青山客"));
  EXPECT_FALSE(overlays::find("season flag", Uinfo::getCastleId()));
}

TEST_F(MapLands, TheCapitalShowsWhoHasTakenItInAnUnrest) {
  World::jump({252, 250});
  pass(0.5);
  EXPECT_TRUE(says("Lv.5 洛阳"));
  answer("getAllActivity", Json::parse(R"([1, [{"aid": 179, "avalue": "1792,1700000000"}], []])"));
  push(8);
  pass(0.2);
  EXPECT_TRUE(says("Lv.5 董卓"));
}

TEST_F(Stage, TasksPointAtWhatTheyAskFor) {
  answer("getLocalMapByPos", [](const Json&) {
    return Json::parse(R"([1, [{"land_type": 201, "land_lv": 2, "pos_x": 255, "pos_y": 263, "castle_id": 1255263},
                               {"land_type": 201, "land_lv": 3, "pos_x": 256, "pos_y": 261, "castle_id": 1256261},
                               {"land_type": 301, "land_lv": 1, "pos_x": 257, "pos_y": 263, "castle_id": 1257263},
                               {"land_type": 301, "land_lv": 1, "pos_x": 258, "pos_y": 261, "castle_id": 1258261, "is_battle": 2}]])");
  });
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(1);
  const auto marks = [](const char* task) {
    changing(InfoType::TASK) = Json::array({Json::parse(task)});
    EventCenter::dispatchEvent(EventName::ON_TASK_UPDATED);
    std::string all;
    for (const int64_t place : {1255263, 1256261, 1257263, 1258261}) all += overlays::find("guide", place) ? "x" : "-";
    return all;
  };
  EXPECT_EQ(marks(R"({"type": 34, "step": 145})"), "x---");              // bandits of the second level
  EXPECT_EQ(marks(R"({"type": 1000, "step": 193})"), "--x-");            // where nobody gathers yet
  EXPECT_EQ(marks(R"({"type": 1, "step": 195})"), "----");
}

TEST_F(Stage, TheCabinetPointsAtCampsOfItsLevel) {
  answer("getLocalMapByPos", [](const Json&) {
    return Json::parse(R"([1, [{"land_type": 221, "land_lv": 2, "pos_x": 255, "pos_y": 263, "castle_id": 1255263},
                               {"land_type": 221, "land_lv": 3, "pos_x": 256, "pos_y": 261, "castle_id": 1256261}]])");
  });
  enterCity();
  GameUI::switchUI("MapModNext");
  pass(1);
  World::pointAtCounsellors(3);
  EXPECT_TRUE(overlays::find("guide", 1256261));
  EXPECT_FALSE(overlays::find("guide", 1255263));
}

}  // namespace
