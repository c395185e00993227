// What can be done with a chosen land.
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/world/castle_buttons.h"
#include "game/world/war_groups.h"
#include "server/people.h"
#include "tests/world/map_stage.h"

namespace {

std::string names(const std::set<std::string_view>& buttons) {
  std::string all;
  for (const std::string_view name : buttons) all += std::string(name.substr(4)) + " ";
  return all;
}

TEST(CastleButtons, FollowFromLandAndAsker) {
  constexpr Spot kHome{120, 80};
  const Asker usual{.castle = kHome, .state = 1, .canMove = true}, season{.castle = kHome, .state = 1, .imperial = true, .canMove = true};
  const auto with = [](Asker asker, auto change) {
    change(asker);
    return asker;
  };
  const Asker wanted = with(usual, [](Asker& asker) { asker.isWarTarget = true; });
  const struct {
    const char* land;
    Asker asker;
    const char* buttons;
  } kCases[] = {
      {R"({"castle_id": 1120080, "land_type": 10001})", usual, "gocity set_citySkin "},
      {R"({"castle_id": 1120080, "land_type": 10001, "atk_state": "2"})", with(usual, [](Asker& asker) { asker.office = 3; }),
       "city_war crsd gocity set_citySkin "},
      {R"({"castle_id": 120080, "land_type": 10001, "sms_count": 2})", with(usual, [](Asker& asker) { asker.office = 3; }), "gocity set_citySkin "},
      {R"({"land_type": 101})", usual, "warpto "},
      {R"({"land_type": 101})", with(usual, [](Asker& asker) { asker.canMove = false; }), ""},
      {R"({"castle_id": 1255255, "land_type": 101})", with(usual, [](Asker& asker) { asker.canMove = false, asker.banquet = true; }), "dig "},
      {R"({"castle_id": 1255255, "land_type": 101})", season, "occupy warpto "},
      {R"({"castle_id": 1255255, "land_type": 410, "state_owner": 2})", season, "occupy warpto "},
      {R"({"castle_id": 1255255, "land_type": 410, "state_owner": 1, "atk_state": "2"})", season, "go_back ground_battle warpto "},
      {R"({"land_type": 1001, "land_lv": 3, "state": 2, "protect_ts": 1, "atk_state": "3"})", wanted, "detail "},
      {R"({"land_type": 1001, "land_lv": 0, "state": 2})", usual, "detail "},
      {R"({"land_type": 1001, "land_lv": 3, "state": 2})", usual, "asb_create detail "},
      {R"({"land_type": 1101, "land_lv": 3, "state": 2})", wanted, "asb_jion detail "},
      {R"({"land_type": 1101, "land_lv": 3, "state": 2, "atk_state": "3"})", wanted, "asb_create asb_jion detail "},
      {R"({"land_type": 1101, "land_lv": 3, "state": 2, "atk_state": "3,1"})", wanted, "asb_jion detail "},
      {R"({"land_type": 1001, "land_lv": 3, "state": 1, "atk_state": "3"})", usual, "asb_jion detail "},
      {R"({"castle_id": 1250250, "land_type": 1201, "state": 2, "land_lv": 5})", wanted, "detail "},
      {R"({"castle_id": 1250250, "land_type": 5201, "state_owner": 1})", season, "detail "},
      {R"({"castle_id": 1250250, "land_type": 5201, "state_owner": 2})", season, "asb_create detail "},
      {R"({"castle_id": 1250250, "land_type": 5201, "state_owner": 2, "atk_state": "1"})", season, "asb_jion detail "},
      {R"({"castle_id": 1250250, "land_type": 5201, "state_owner": 1})", with(season, [](Asker& asker) { asker.unrest = true; }),
       "asb_create detail "},
      {R"({"land_type": 10001, "state": 2})", usual, "city_war detail "},
      {R"({"land_type": 10001, "state": 1})", usual, "city_war detail set_ally_def "},
      {R"({"land_type": 303})", usual, "clt detail "},
      {R"({"castle_id": 1255255, "land_type": 303, "state_owner": 2})", season, "clt occupy "},
      {R"({"castle_id": 1255255, "land_type": 303, "state_owner": 1, "atk_state": "2"})", season, "clt go_back ground_battle "},
      {R"({"castle_id": 1255255, "land_type": 312})", season, "occupy "},
      {R"({"land_type": 501})", season, "get_res ground_battle "},
      {R"({"land_type": 11002})", usual, "detail "},
  };
  for (const auto& [row, asker, buttons] : kCases) {
    SCOPED_TRACE(row);
    Json land = Json::parse(row);
    if (!land["castle_id"]) land.set("castle_id", 1130090);
    const Spot spot = Spot::of(land["castle_id"]);
    land.set("pos_x", spot.x), land.set("pos_y", spot.y);
    EXPECT_EQ(names(castleButtons({land}, asker)), buttons);
  }
}

class CastleWindow : public MapStage {
 protected:
  void choose(Spot spot) {
    World::choose(spot, World::Opens::Everything);
    pass(0.3);
  }
};

TEST_F(CastleWindow, NamesTheLandAboveItsMiddleOnATallScreen) {
  running.setFrame({750, 1700});
  enterMap({255, 262});
  const auto middleOf = [this](std::string_view name) {
    const Size size = part(name).size();
    return part(name).node()->toWorld({size.width / 2, size.height / 2}).x;
  };
  EXPECT_NEAR(middleOf("pnl_myCst"), middleOf("background"), 1);
}

TEST_F(CastleWindow, StandsAroundTheLandUntilATouchElsewhere) {
  enterMap({255, 262});
  ASSERT_TRUE(isShow("CastleInfoWindow"));
  EXPECT_TRUE(says("[255.262]") && part("btn_gocity") && !part("btn_detail"));
  const Point before = World::centre();
  drag("touch", {-136, 68});                               // it follows the finger at once
  EXPECT_FALSE(isShow("CastleInfoWindow"));
  EXPECT_NE(World::centre(), before);
  pass(2);
  choose({255, 262});
  const Point inside = part("btn_gocity").place();
  pass(1);
  EXPECT_EQ(part("btn_gocity").place(), inside);
  tap("touch");                                            // dismisses it, and chooses nothing else
  EXPECT_FALSE(isShow("CastleInfoWindow"));
  choose({255, 262});
  const Point beside = part("scrollView_buff").node()->toWorld({350, 30});                    // the signs of what helps him
  running.touches.press(1, beside);
  running.touches.lift(1);
  pass(0.1);
  EXPECT_FALSE(isShow("CastleInfoWindow"));
  choose({255, 262});
  tap("btn_gocity");
  pass(1);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
}

TEST_F(CastleWindow, DeclaresAWarThatTheTownRemembers) {
  enterMap({270, 230});
  const Land town = *World::landAt({270, 230});
  ASSERT_NE(town.state(), Uinfo::getUState());
  asPlayer([&town](server::Player& player) {   // the lords who would defend it have gone
    Json left = Json::array();
    for (const Json& who : server::people(player))
      if (who["ustate"].whole() != town.state()) left.add(who);
    player.everybody->world.set("people", left);
  });
  tap("btn_asb_create");
  EXPECT_FALSE(isShow("CastleInfoWindow"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("createAtkGroup"), Json::array({town.castleId()}));
  EXPECT_EQ(opened(), "cst_nw_info ");
  EXPECT_EQ(WarGroups::at(town.castleId()).size(), 1);
  EXPECT_TRUE(World::landAt({270, 230})->isAttackedBy(Uinfo::getUState()));
  choose({270, 230});
  EXPECT_TRUE(part("btn_asb_jion") && !part("btn_asb_create"));
  ask(session(), Request("addToGroup", WarGroups::at(town.castleId()).el(1)["gtid"], "2000304"));   // where nobody goes, nothing is won
  pass(0.5);
  const int asked = times("getAllGroups");
  passLong(310);                                           // they have fought, and the list is asked for once
  EXPECT_EQ(times("getAllGroups"), asked + 1);
  EXPECT_EQ(WarGroups::at(town.castleId()).size(), 0);
  EXPECT_EQ(World::landAt({270, 230})->state(), Uinfo::getUState());
}

}  // namespace
