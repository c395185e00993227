// The castle moves, friends are called, and treasures dug up.
#include "engine/time.h"
#include "game/chat/chat.h"
#include "game/chat/links.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/castle_move.h"
#include "game/items/items.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/world/territory.h"
#include "server/commands/world/lands.h"
#include "server/purse.h"
#include "tests/world/map_stage.h"

namespace {

class MapMoves : public MapStage {
 protected:
  static Spot freeBeside(Spot spot) {                      // as the local game sees it
    server::Player player{1, "beginner"};
    const server::Realm realm{player};
    while (!realm.isFree(spot)) ++spot.x;
    return spot;
  }
  Point ownMark() const {                                  // of his castle on the small map: above the others
    const auto& marks = part("player_map").node()->children();
    const auto own = std::ranges::find(marks, 1, &Node::order);
    return own == marks.end() ? Point{} : (*own)->position();
  }
};

TEST_F(MapMoves, ToAChosenFieldForGold) {
  logIn("beginner");
  const Spot to = freeBeside({130, 72});
  enterMap(to);
  const Point before = ownMark();
  tap("btn_warpto");
  tap("img_3");
  tap("btn_buy");
  pass(0.3);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(text("title"), "您确定要迁城至");
  EXPECT_EQ(text("desc"), fmt::format("{},{}", to.x, to.y));
  tap("btn_cfm");
  tap("btn_cfm");
  pass(0.5);
  EXPECT_EQ(sent("moveCastle"), Json::array({CastleMove::There, CastleMove::Bought, to.x, to.y}));
  EXPECT_EQ(times("moveCastle"), 1);
  EXPECT_EQ(getItemNum(GOLD), 0);
  EXPECT_EQ(Spot::of(Uinfo::getCastleId()), to);
  ASSERT_TRUE(World::landAt(to));
  EXPECT_EQ(World::landAt(to)->type(), LandType::CASTLE);
  EXPECT_FALSE(World::landAt({126, 70}));
  EXPECT_NE(ownMark(), before);
}

TEST_F(MapMoves, NotWhileHeroesAreAway) {
  enterMap(freeBeside({257, 258}));
  tap("btn_warpto");
  EXPECT_TRUE(says("当前有武将出征中，无法迁城。"));
  EXPECT_FALSE(isShow("ItemSelect"));
}

TEST_F(MapMoves, TakeMoreOrdersUnderAttack) {
  logIn("season");
  enterCity();
  EXPECT_TRUE(CastleMove::prices().empty());
  server.answer("attack", [](server::Player& player, const Json&) {
    player.set("getCastleDefInfo", "group", Json::parse(R"([{"atk_castle_id": 1262264}])"));
    give(player, "11000|1");
    Json heroes = Json::array();                           // they are all at home
    for (Json hero : player.world["heroes"]) hero.remove("in_attack"), heroes.add(hero);
    player.world.set("heroes", heroes);
    player.push(7, Json::array({1, player.data("getCastleDefInfo"), 0}).write());
    return ok();
  });
  ask(session(), Request("attack"), [](const Reply&) { refetch(session(), {InfoType::ITEM}); });
  pass(0.3);
  EXPECT_EQ(CastleMove::prices(), (std::map<int, int64_t>{{11000, 2}, {11001, 2}, {11002, 2}}));
  const int64_t gold = getItemNum(GOLD);
  ASSERT_EQ(getItemNum(11000), 1);
  showDialog("BagDetailItem", 11000);
  tap("btn_use");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(getItemNum(11000), 0);
  EXPECT_EQ(getItemNum(GOLD), gold - 30) << "for the second one";
  push(601, Json::map({{"num", 1}, {"list", Json::array({Json::map({{"itemid", 11000}, {"count", 3}})})}}).write());
  EXPECT_EQ(CastleMove::prices(), (std::map<int, int64_t>{{11000, 3}}));
  showDialog("BagDetailItem", 11000);
  EXPECT_EQ(text("lbl_count"), "3");
  push(7, Json::parse(R"([1, {"group": []}, 0, []])").write());
  EXPECT_TRUE(CastleMove::prices().empty());
}

TEST_F(MapMoves, FriendsAreCalledToTheCastle) {
  enterMap({255, 262});
  tap("btn_crsd");
  pass(0.3);
  EXPECT_TRUE(says("今日还可召唤6次") && says("本次召唤免费"));
  part("edit_level").text("45");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("singsSummons"), Json::array({45}));
  EXPECT_TRUE(isShow("CastleInfoWindow") && !part("btn_crsd"));
  EXPECT_FALSE(says("0/8"));                               // the window lies there
  World::forgetChoice();
  EXPECT_EQ(text("lbl_member"), "0/8");
  tap("map_pnl_crsd");                                     // his own: they may be called once more
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(times("sendSummonsToChat"), 1);
  const Message said = Chat::lines(ChannelType::COUNTRY).back().message;
  EXPECT_TRUE(isLink(said) && says("[255,262]"));
  EXPECT_EQ(Json::parse(said.data())["lv_lower_bound"].whole(), 45);
  Time::advance(430);
  pass(1);
  World::refresh();
  pass(0.5);
  EXPECT_EQ(text("lbl_member"), "1/8");                    // somebody has built his castle there

  answer("getLocalMapByPos", [](const Json&) {
    return ok(Json::array({Json::map({{"pos_x", 256},
                                      {"pos_y", 261},
                                      {"castle_id", 1256261},
                                      {"land_type", LandType::CASTLE},
                                      {"land_lv", 30},
                                      {"state", 1},
                                      {"cqr_uid", 2003},
                                      {"sms_count", 3},
                                      {"sms_max", 8},
                                      {"sms_ets", getSvcTime() + 100}})}));
  });
  answer("ACSummons", ok(1256260));
  World::refresh();
  pass(0.3);
  EXPECT_EQ(text("lbl_member"), "5/8");
  tap("map_pnl_crsd");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(Uinfo::getCastleId().whole(), 1256260);
  EXPECT_EQ(World::centre(), (Point{256, 260}));
}

TEST_F(MapMoves, TreasuresLieAroundTheCapital) {
  const Spot field = freeBeside({257, 258});
  enterMap(field);
  tap("btn_dig");
  pass(0.3);
  EXPECT_TRUE(says("挖掘宝物消耗10点血战积分"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(says("什么也没挖到") || says("地表似乎有些新翻的泥土"));
  EXPECT_FALSE(isShow("CastleInfoWindow"));

  answer("diggingInCenter", Json::array({1, 0, "2019|1", 1}));
  const int64_t cloths = getItemNum(2019);
  hostOf(Host::Info).closeAllDialog();
  World::choose(field, World::Opens::Everything);
  pass(0.3);
  tap("btn_dig");
  pass(0.1);
  tap("btn_yes");
  pass(0.3);
  EXPECT_TRUE(says("终于挖到了一面红色的布帛") && says("宝物已发送至邮箱"));
  EXPECT_EQ(getItemNum(2019), cloths);
}

TEST_F(MapMoves, StatesHoldFieldsInASeason) {
  logIn("season");
  answer("getUserMapRes", Json::array({1, Json::array()}));          // what is found lies on just these fields
  enterMap({256, 262});
  DialogManager.closeDialogByName("BattleSeasonInfo");
  tap("btn_go_back");
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("returnArea"), Json::array({1256262}));
  EXPECT_EQ(World::landAt({256, 262})->owner(), 0);
  EXPECT_TRUE(Territory::mayOccupy({256, 262}) && Territory::mayOccupy({257, 264}) && !Territory::mayOccupy({254, 263}) &&
              !Territory::mayOccupy({241, 241}));
  const int asked = times("getLocalMapByPos");
  push(521, "1250270,6,2");                                // a city in sight has grown
  EXPECT_EQ(times("getLocalMapByPos"), asked + 1);
  World::choose({257, 264}, World::Opens::Everything);
  pass(0.3);
  tap("btn_occupy");
  EXPECT_EQ(opened(), "ModAtkCfg ");
  for (const char* told : {"可以占领的土地将会闪烁", "只能占领与本国领地相邻的土地"}) {     // at length only once
    World::choose({241, 241}, World::Opens::Everything);
    pass(3);
    tap("btn_occupy");
    pass(0.1);
    EXPECT_TRUE(says(told));
    if (part("btn1")) tap("btn1");
  }
  showDialog("StateManager");
  push(501, R"({"state_area_count": [{"state": 1, "count": 7}, {"state": 2, "count": 8}], "state_area_upper_bound": 90})");
  EXPECT_EQ(text("lbl_area"), "7/90");
}

}  // namespace
