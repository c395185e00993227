// What is found around the castle: where it lies, what it costs, and what it brings.
#include "game/world/mystery_places.h"

#include "engine/time.h"
#include "game/city/building_team.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/overlays.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

TEST(MysteryPlaces, StayWhereTheyAre) {
  using Spots = std::map<int, Spot>;
  constexpr Spot a{1, 1}, b{1, 2}, c{1, 3}, d{1, 4};
  const Spots before{{1, a}, {2, b}, {3, c}};
  const struct {
    std::vector<int> places;
    std::vector<Spot> free;
    Spots wanted;
  } kCases[] = {
      {{1, 2, 3}, {d, c, b, a}, before},
      {{1, 2, 3}, {d, c, a}, {{1, a}, {2, d}, {3, c}}},    // something has come to stand there
      {{4, 1}, {a, b}, {{1, a}, {4, b}}},                  // a new one takes nobody's place
      {{1, 2, 3}, {b}, {{2, b}}},
  };
  for (const auto& [places, free, wanted] : kCases) EXPECT_EQ(settle(places, free, before), wanted);
}

class Finds : public Stage {
 protected:
  Finds() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.5);
  }
  Land place(int id) const {                               // as it lies on the map
    const Spot home = Spot::of(Uinfo::getCastleId());
    for (int x = -2; x <= 2; ++x)
      for (int y = -2; y <= 2; ++y)
        if (const Land* const land = World::landAt({home.x + x, home.y + y}); land && land->row["pindex"].whole() == id) return *land;
    return {};
  }
  void visit(int id) {
    World::choose(place(id).spot());
    pass(0.3);
  }
};

TEST_F(Finds, AreGatheredForATime) {
  const int64_t silver = getItemNum(SILVER);
  const Json castle = place(1).castleId();
  visit(1);
  EXPECT_TRUE(says("采集迷路商队"));
  tap("btn_collect");
  pass(0.5);
  EXPECT_TRUE(overlays::find("gathering", castle));
  Time::advance(301);
  pass(2);
  EXPECT_TRUE(overlays::find("ready", castle));
  visit(1);
  EXPECT_FALSE(isShow("MysPlace"));
  EXPECT_EQ(getItemNum(SILVER), silver + 50000);
  EXPECT_TRUE(says("获得：银币*50000"));
  EXPECT_FALSE(place(1).row);                              // something else will be there
  Time::advance(61);
  pass(2);
  EXPECT_EQ(place(1).type(), 511);
}

TEST_F(Finds, LieWhereNothingHidesThem) {
  for (const int id : {1, 2, 3}) {
    ASSERT_TRUE(place(id).row);
    EXPECT_FALSE(World::landAt(place(id).spot() + Spot{1, -1})) << id;       // the next field below, on the screen
  }
}

TEST_F(Finds, WaitForThoseThatAreReady) {                  // a third one, that is
  const auto gather = [&](int id) {
    visit(id);
    tap("btn_collect");
    pass(0.5);
  };
  gather(1);
  gather(2);
  gather(3);
  EXPECT_TRUE(says("同时只能采集两处"));
  tap("btn1");
  Time::advance(301);
  pass(2);
  gather(3);
  EXPECT_TRUE(says("先去收取已经采完的"));
}

TEST_F(Finds, HelpInTheCityAtOnce) {
  const auto works = [] { return BuildingTeam::list(1)["isused"].whole() == 1; };
  const int64_t wood = getItemNum(WOOD);
  ASSERT_TRUE(works());
  visit(3);
  tap("btn_collect");
  pass(0.5);
  EXPECT_EQ(getItemNum(WOOD), wood - 7500);
  visit(3);
  EXPECT_TRUE(says("建造加速完成"));
  pass(1);
  EXPECT_FALSE(works());
}

TEST_F(Stage, WhatIsFoundOnAProtectedFieldHidesItsWard) {
  logIn("season");
  enterCity();
  const Spot home = Spot::of(Uinfo::getCastleId());
  Json fields = Json::array();
  for (int x = 1; x <= 2; ++x)
    for (int y = -2; y <= 2; ++y)
      fields.add(Json::map({{"pos_x", home.x + x},
                            {"pos_y", home.y + y},
                            {"castle_id", Spot{home.x + x, home.y + y}.castleId()},
                            {"land_type", 0},
                            {"state_owner", Uinfo::getUState()},
                            {"protect_ts", getSvcTime() + 3600}}));
  answer("getLocalMapByPos", Json::array({1, fields}));
  GameUI::switchUI("MapModNext");
  pass(0.5);
  World::refresh();
  pass(0.5);
  int places = 0, wards = 0;
  for (const Json& field : fields) {
    const bool isPlace = World::landAt(Spot::of(field["castle_id"]))->kind().group == LandKind::Group::Mystery;
    const bool hasWard = static_cast<bool>(overlays::find("ward before", field["castle_id"]));
    EXPECT_FALSE(isPlace && hasWard);
    places += isPlace, wards += hasWard;
  }
  EXPECT_GT(places, 0);
  EXPECT_GT(wards, 0);
}

TEST_F(Finds, WaitWhileTwoOthersAreGathered) {
  for (const int id : {1, 2}) {
    visit(id);
    tap("btn_collect");
    pass(0.5);
  }
  EXPECT_TRUE(overlays::find("look", place(3).castleId()).node()->grey());
  EXPECT_FALSE(overlays::find("look", place(1).castleId()).node()->grey());
}

}  // namespace
