// Wars of states, as lists show them and as he joins them.
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/wars/war_group.h"
#include "tests/stage.h"

namespace {

TEST(StateWars, ShowTheOwnSideLeft) {
  using enum WarList;
  const struct {
    const char* war;
    WarList list;
    const char* shown;
  } kCases[] = {
      {R"({"state": 1, "aim_state": 0, "land_type": 1001, "atk_blood": 30, "def_blood": 0})", OfTown,
       "1 进攻方 本国参战兵力 30 > 0 防守方 据点守军兵力 0"},
      {R"({"state": 1, "aim_state": 2, "land_type": 1001})", OfTown, "1 进攻方 本国参战兵力 - > 2 防守方 敌国参战兵力 -"},
      {R"({"state": 1, "aim_state": 2, "land_type": 1001})", OfState, "1 进攻方 本国参战兵力 - > 2 防守方 据点守军兵力 -"},
      {R"({"atk_state": 3, "def_state": 1, "def_land_type": 1101, "atknum": 8, "defnum": 9})", OfState,
       "1 防守方 本国参战兵力 9 < 3 进攻方 敌国参战兵力 8"},
      {R"({"state": 3, "aim_state": 1, "land_type": 1101})", OfTown, "1 防守方 本国守备兵力 - < 3 进攻方 敌国参战兵力 -"},
      {R"({"state": 3, "aim_state": 2, "land_type": 1101})", OfState, "2 防守方 蜀国参战兵力 - < 3 进攻方 吴国参战兵力 -"},
      {R"({"state": 77, "aim_state": -2, "land_type": 1101})", OfState, "0 防守方 群雄参战兵力 - < 0 进攻方 群雄参战兵力 -"},
  };
  for (const auto& [war, list, shown] : kCases) {
    SCOPED_TRACE(war);
    const WarView view = warView(readWarGroup(Json::parse(war)), 1, list);
    const auto side = [](const WarView::Side& one) {
      return fmt::format("{} {} {} {}", one.state, one.role, one.forces, one.soldiers ? std::to_string(*one.soldiers) : "-");
    };
    EXPECT_EQ(side(view.own) + (view.attacks ? " > " : " < ") + side(view.other), shown);
  }
}

class StateWarLists : public Stage {
 protected:
  StateWarLists() { enterCity(); }
  Json anyWar() {
    Json found;
    ask(session(), Request("getAllGroups"), [&](const Reply& reply) { found = reply.el(2).el(1); });
    pass(0.3);
    return found;
  }
};

TEST_F(StateWarLists, HeroesJoinFromTheTown) {
  const Json war = anyWar();
  showDialog("cst_nw_info", readWarGroup(war).target.row);
  pass(0.3);
  EXPECT_TRUE(part("nw_1") && !part("nw_2"));
  EXPECT_TRUE(says("倒计时"));
  tap("btn_jion");
  pass(0.5);
  EXPECT_TRUE(isShow("ModAtkCfg"));
}

TEST_F(StateWarLists, AnUnknownTownClosesItself) {
  answer("getGroupInfoDetailByPos", Json::array({0, "目标已消失"}));
  showDialog("cst_nw_info", Json::map({{"castle_id", 1270230}}));
  pass(0.3);
  EXPECT_FALSE(isShow("cst_nw_info"));
  EXPECT_TRUE(says("目标已消失"));
}

}  // namespace
