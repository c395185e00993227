// Wars of states, as lists show them and as he joins them.
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/march_time.h"
#include "game/state/season.h"
#include "game/ui/managers.h"
#include "game/wars/city_war.h"
#include "game/wars/war_group.h"
#include "game/world/land_look.h"
#include "game/world/war_groups.h"
#include "server/clock.h"
#include "server/commands/wars/wars.h"
#include "tests/stage.h"

namespace {

// Checks how wars are read, listed, joined and renewed. Two tables turn rows into the sides shown
// and into what a lord may do, without any screen. The other tests share a fixture that enters the
// city and fetches a war through anyWar(); they open the lists or a town's dialog, often with
// replaced answers, and let time pass to see what is asked for again. Open dialogs renew
// themselves about every 5 seconds, and several waits are measured by that.
TEST(StateWars, ShowTheOwnSideLeft) {
  using enum WarList;
  // State 1 is the viewer's, and its side stands left whether it attacks or defends. If it takes
  // no part, the defender stands left. The same war between 1 and 2 names the enemy's forces in
  // the list of a town but the garrison in the list of the state. Fields come under two sets of
  // names, such as state or atk_state, and the unknown states 77 and -2 are shown as 0.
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
    // A side without a number is written as a dash, which keeps it apart from a real 0 as in the
    // first row.
    const auto side = [](const WarView::Side& one) {
      return fmt::format("{} {} {} {}", one.state, one.role, one.forces, one.soldiers ? std::to_string(*one.soldiers) : "-");
    };
    EXPECT_EQ(side(view.own) + (view.attacks ? " > " : " < ") + side(view.other), shown);
  }
}

TEST(CityWars, WhoCanDoWhat) {
  constexpr int64_t kHome = 1120080;
  // The first member is join and the second is call, so kBoth sets them in that order.
  constexpr CityWarWays kNothing{}, kJoin{.join = true}, kCall{.call = true}, kBoth{true, true};
  // State 1 may join its own wars and call for help where its lord's home takes part: an attack
  // from there gives both, an attack on it gives call alone. With add_type 1 the attacker may do
  // nothing, while a defender may still join. A war between others offers nothing. The last two
  // rows name the states by owner, and the same war gives both ways if it is imperial but join
  // alone if not.
  const struct {
    const char* war;
    bool imperial;
    CityWarWays ways;
  } kCases[] = {
      {R"({"ori_pos": 1130090, "aim_pos": 1140090, "atk_state": 1, "def_state": 2})", false, kJoin},
      {R"({"ori_pos": 1120080, "aim_pos": 1140090, "atk_state": 1, "def_state": 2})", false, kBoth},
      {R"({"ori_pos": 1130090, "aim_pos": 1120080, "atk_state": 2, "def_state": 1})", false, kCall},
      {R"({"ori_pos": 1120080, "aim_pos": 1140090, "atk_state": 1, "def_state": 2, "add_type": 1})", false, kNothing},
      {R"({"ori_pos": 1130090, "aim_pos": 1140090, "atk_state": 2, "def_state": 1, "add_type": 1})", false, kJoin},
      {R"({"ori_pos": 1130090, "aim_pos": 1140090, "atk_state": 2, "def_state": 3})", false, kNothing},
      {R"({"ori_pos": 1130090, "aim_pos": 1255255, "atk_state_owner": 2, "def_state_owner": 1})", true, kBoth},
      {R"({"ori_pos": 1130090, "aim_pos": 1255255, "atk_state_owner": 2, "def_state_owner": 1})", false, kJoin},
  };
  for (const auto& [war, imperial, ways] : kCases) {
    SCOPED_TRACE(war);
    EXPECT_EQ(waysIn(readCityWar(Json::parse(war), imperial), 1, kHome, imperial), ways);
  }
}

class StateWarLists : public Stage {
 protected:
  StateWarLists() { enterCity(); }
  // Returns the first war of the list. The answer arrives during pass(), so found would still be
  // empty without it.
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

TEST_F(StateWarLists, ALordComesInTimeToHisOwnWarsAndIsWarnedOfOthers) {
  constexpr int64_t kTown = 1080080;                       // the nearest one that isn't his state's, on foot longer than others muster
  logIn("beginner");
  enterCity();
  ask(session(), Request("createAtkGroup", kTown));
  pass(0.3);
  EXPECT_TRUE(says("45级以上的主公可以参加国战"));
  tap("btn1");
  // 45 is the lowest level that the message above allows, so the same request has to succeed now.
  asPlayer([](server::Player& player) { player.set("getPlayerInfo", "ulevel", 45); });
  ask(session(), Request("createAtkGroup", kTown));
  pass(0.3);
  Json war = anyWar();
  const int64_t march = battle_getDtTime(kTown, {}, LandType::TOWN);
  // The rest needs a war on this very town and a march of more than 300 seconds; otherwise the
  // test stops here, as its later times would mean nothing.
  ASSERT_TRUE(war["aim_pos"] == Json(kTown) && march > 300) << war.write() << march;
  EXPECT_GT(war["end_ts"].whole(), getSvcTime() + march);
  // Lists the war as it stands when this is called, so end_ts has to be changed before. Closing
  // the dialogs makes the list ask anew.
  const auto join = [&] {
    answer("getAllGroups", Json::array({1, Json::array({war})}));
    DialogManager.closeAllDialog();
    showDialog("StateBattle");
    pass(0.5);
    tap("btn_jion");
    pass(0.5);
    tap("btn_cfm");
    pass(0.5);
  };
  // The war now ends 60 seconds before he could arrive: with a march of 400 seconds it has 340
  // left. He must be warned, and no request to join may go out.
  war.set("end_ts", getSvcTime() + march - 60);
  join();
  EXPECT_TRUE(says("大军赶到时战斗已经结束") && times("addToGroup") == 0);
}

TEST_F(StateWarLists, ATownOfTheSeasonLooksAsItIsBuilt) {
  // Set before the rows are read, as the level of such a town comes from castle_lv in its
  // new_inner_castle.
  BattleSeasonOperate::setImperialCityType(2);
  const auto town = [](int level) {
    return readWarGroup(
               Json::map({{"aim_pos", 1230250}, {"aim_state", 2}, {"land_type", 5101}, {"new_inner_castle", Json::map({{"castle_lv", level}})}}))
        .target;
  };
  EXPECT_EQ(town(4).level(), 4);
  EXPECT_LT(lookSide(town(4)), lookSide(town(5)));         // small ones stand on a single field
}

TEST_F(StateWarLists, ForcesAreCountedByHeroes) {          // where the list doesn't tell them
  answer("getAllCenterGroups", Json::array({1, Json::array({anyWar()})}));
  // The list adds up h_blood: 30 + 12 gives 42 for the attackers. The defender's -40 counts as 0
  // and doesn't make the sum negative.
  answer("getGroupInfoDetail", Json::parse(R"([1, {"atk_heros": [{"h_blood": 30}, {"h_blood": 12}], "def_heros": [{"h_blood": -40}]}])"));
  showDialog("StateBattle");
  pass(0.5);
  EXPECT_EQ(text("num_1"), "42");
  EXPECT_EQ(text("num_2"), "0");
  answer("getGroupInfoDetail", Json::parse(R"([1, {"atk_heros": [{"h_blood": 30}, {"h_blood": 12}], "def_heros": [{"h_blood": 55}]}])"));
  // A little more than the 5 seconds of a renewal, so the second answer is in the list by now.
  pass(5.5);
  EXPECT_EQ(text("num_2"), "55") << "somebody has come meanwhile";
}

TEST_F(StateWarLists, ManyWarsAreFollowedInTurn) {
  constexpr int kWars = 12;
  Json wars = Json::array(), war = anyWar();
  // Writing and parsing gives each entry a Json of its own, so setting the next gtid can't touch
  // those already in the list.
  for (int id = 1; id <= kWars; ++id) war.set("gtid", id), wars.add(Json::parse(war.write()));
  answer("getAllCenterGroups", ok(wars));
  answer("getGroupInfoDetail", ok(Json::map()));
  showDialog("StateBattle");
  pass(0.5);
  EXPECT_EQ(times("getGroupInfoDetail"), kWars);
  std::set<int64_t> asked;
  // On opening, all 12 are asked for at once. After that one follows every 5 seconds, so 12
  // renewals make 24 requests. The set shows that they go round: 12 different ids, with none asked
  // for twice in a turn.
  for (int renewal = 0; renewal < kWars; ++renewal) pass(5), asked.insert(sent("getGroupInfoDetail").el(1).whole());
  EXPECT_EQ(times("getGroupInfoDetail"), 2 * kWars);
  EXPECT_EQ(asked.size(), kWars);
}

TEST_F(StateWarLists, ATownTellsWhoHasJoinedUntilItsWarsAreOver) {
  // Sets what the town answers from now on. With 0 attackers the list is empty, which means that
  // its wars are over and not that a war has no soldiers.
  const auto tell = [this](int64_t attackers) {
    Json war = anyWar();
    war.set("atk_blood", attackers);
    answer("getGroupInfoDetailByPos", Json::array({1, attackers > 0 ? Json::array({war}) : Json::array()}));
  };
  tell(700);
  showDialog("cst_nw_info", Json::map({{"castle_id", 1230250}}));
  pass(0.3);
  EXPECT_TRUE(says("700"));
  tell(900);
  pass(5);
  EXPECT_TRUE(says("900"));
  tell(0);
  pass(5);
  EXPECT_FALSE(isShow("cst_nw_info"));
}

TEST_F(StateWarLists, WhoComesBackFindsANewOneSoon) {
  asPlayer([](server::Player& player) {
    constexpr int64_t kNight = 36000, kVisit = 600;
    // Ten hours go by and are worked off, then ten minutes more. The war looked for must have
    // begun within those last 600 seconds, so one left over from the night doesn't count.
    for (const int64_t seconds : {kNight, kVisit}) Time::advance(static_cast<double>(seconds)), workOff(player);
    EXPECT_TRUE(std::ranges::any_of(warsOf(player), [&](const server::War& war) { return war.lord() == 0 && war.begun() > player.now() - kVisit; }));
  });
}

TEST_F(StateWarLists, AMissedFightIsAskedForAgain) {
  const Json war = anyWar();
  // A refusal is no news: the known war has to stay through the 1,810 seconds. Once an answer
  // comes with an empty list, it has to be gone within 65.
  answer("getAllGroups", Json::array({0, "服务器繁忙"}));
  passLong(1810);
  EXPECT_EQ(WarGroups::at(war["aim_pos"]).size(), 1);
  answer("getAllGroups", Json::array({1, Json::array()}));
  passLong(65);
  EXPECT_EQ(WarGroups::at(war["aim_pos"]).size(), 0);
}

TEST_F(StateWarLists, ATownWithoutAnyClosesItself) {
  // A refusal shows its own text, while an empty list is told as the end of the fight. Messages
  // are cleared after each round, so the first can't be taken for the second.
  for (const auto& [reply, told] : {std::pair{refuse("目标已消失"), "目标已消失"}, {ok(Json::array()), "战斗已经结束"}}) {
    answer("getGroupInfoDetailByPos", reply);
    showDialog("cst_nw_info", Json::map({{"castle_id", 1270230}}));
    pass(0.3);
    EXPECT_FALSE(isShow("cst_nw_info"));
    EXPECT_TRUE(says(told));
    hostOf(Host::Info).closeAllDialog();
  }
}

TEST_F(StateWarLists, TheStateSeesAllItsWars) {
  constexpr int64_t kNeighbour = 1261264;
  ask(session(), Request("createAtkUserGroup", kNeighbour, "2000304,2000306", 3));
  const Json war = anyWar();
  showDialog("StateBattle");
  pass(0.5);
  const Widget first = cell("list_nw", 1);
  EXPECT_NE(first["num_1"].text(), "-");
  EXPECT_EQ(first["lbl_pos"].text(), fmt::format("[{}.{}]", Spot::of(war["aim_pos"]).x, Spot::of(war["aim_pos"]).y));
  tap(first["btn_jion"]);
  pass(0.5);
  EXPECT_TRUE(isShow("ModAtkCfg"));
  DialogManager.closeDialogByName("ModAtkCfg");
  pass(0.5);
  tap("btn_cw");
  pass(0.2);
  EXPECT_TRUE(says("参加进攻") && says("[261.264]"));
  answer("getAllCenterGroups", Json::array({1, Json::array()}));
  // The event has to renew the list at once, as the 0.3 seconds after it are too short to wait for
  // the usual renewal.
  EventCenter::dispatchEvent(EventName::NATION_WAR_END);
  pass(0.3);
  EXPECT_TRUE(says("本国无战事"));
}

}  // namespace
