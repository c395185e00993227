// Sending heroes: who goes, in which order, at what cost, and what the server is told for each kind of attack.
#include "game/heroes/attack.h"

#include "game/battle/sample.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/heroes/marches.h"
#include "game/items/gain.h"
#include "game/march/attack_kinds.h"
#include "game/march/path.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/march_time.h"
#include "game/shell/game_ui.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

// Drives the dialog ModAtkCfg from its opening to the request that reaches the server. A test
// enters a city, reaches the dialog through the map or hands an AttackOrder to open, and confirms
// it with go; then it compares messages, items, marches and the recorded request. Replies that a
// test fixes with answer must be in place before go, because go sends the command. Some tests skip
// the dialog and check the functions behind it: names of targets, times of a city war and its
// cost.
constexpr Spot kCamp{122, 72};                             // near the beginner's castle

class Attacks : public Stage {
 protected:
  void open(const AttackOrder& order) {
    attack(order);
    pass(0.5);
  }
  // Works with and without a question after the confirmation: when btn_yes is not there it
  // returns, otherwise it agrees. A test that wants to see the question itself can't use it.
  void go() {
    tap("btn_cfm");
    pass(0.8);                                             // new soldiers come first
    if (!part("btn_yes")) return;
    tap("btn_yes");                                        // his castle is protected, or they have lost some soldiers
    pass(0.3);
  }
  // Joins the four slots to one text that a single comparison can check. What stands before the
  // first space of a name is cut off; without a space find gives npos, npos + 1 wraps to 0 and the
  // whole name stays. Heroes who go carry # and their position, so the second of them reads
  // "name#2 ". The space at the end belongs to the expected text too.
  std::string line() const {                               // names and places, from above
    std::string all;
    for (int slot = 1; slot <= 4; ++slot) {
      const Widget card = part(fmt::format("slot_{}", slot));
      const std::string name = card["name"].text();
      all += fmt::format("{}{} ", name.substr(name.find(' ') + 1), card["num_bg"].shown() ? "#" + card["list_pos"].text() : "");
    }
    return all;
  }
};

TEST_F(Attacks, FromTheMapToTheFightAndHome) {
  enterCity("beginner");
  showDialog("HeroModNext");
  pass(0.5);
  tap("btn_refill");                                       // new soldiers for whoever comes home
  pass(0.5);
  DialogManager.closeAllDialog();
  GameUI::switchUI("MapModNext");
  pass(0.5);
  World::choose(kCamp);
  pass(0.5);
  ASSERT_TRUE(isShow("SetAtkInfo"));
  tap("btn_atk_confirm");
  pass(0.5);
  ASSERT_TRUE(isShow("ModAtkCfg"));
  tap("btn_chooseAtkGeneral");
  pass(0.5);
  ASSERT_TRUE(isShow("HeroStore"));
  tap("btn_close");
  pass(0.5);
  ASSERT_TRUE(isShow("ModAtkCfg"));
  // Both are read before the confirmation, since the march takes food at once and the silver comes
  // with the loot.
  const int64_t silver = getItemNum(SILVER), food = getItemNum(FOOD);
  go();
  EXPECT_FALSE(isShow("ModAtkCfg"));
  EXPECT_TRUE(says("武将已出击"));
  EXPECT_LT(getItemNum(FOOD), food);
  ASSERT_EQ(marches().size(), 1u);
  EXPECT_EQ(marches()[0].heroes.size(), HeroOperate::ids(Duty::Army).size());
  // until is the arrival at the camp. The way home is as long, so twice the remaining time and 2
  // seconds more cover both.
  pass(2 * static_cast<double>(marches()[0].until - getSvcTime()) + 2);
  EXPECT_TRUE(marches().empty());
  // A fight costs soldiers, so full numbers here show that the refill chosen at the start has
  // worked on the way in.
  for (const int id : HeroOperate::ids(Duty::Army)) {
    const Hero hero = HeroOperate::getHeroByHid(id);
    EXPECT_EQ(hero.soldiers(), hero.row["h_blood_max"].whole()) << id;
  }
  EXPECT_GT(getItemNum(SILVER), silver);
  EXPECT_TRUE(std::ranges::any_of(World::lands(), [](const Land& land) { return land.row["banditInfo"].text() == "1|50"; }));   // near the view
}

TEST_F(Attacks, ARareFoeIsMetOnTheMap) {
  constexpr int kSnowball = 21;
  enterCity("rich");
  GameUI::switchUI("MapModNext");
  pass(0.5);
  World::jump({256, 273}, {}, World::Opens::Everything);
  pass(0.8);
  EXPECT_TRUE(says("逃亡吕布"));
  tap("btn_atk_confirm");
  pass(0.5);
  const int64_t before = getItemNum(kSnowball);
  go();
  // A fixed wait, not one worked out from the march: if the way grew longer than this, the
  // snowball would be counted too early.
  pass(150);
  EXPECT_EQ(getItemNum(kSnowball), before + 1);
}

TEST_F(Attacks, EachKindHasItsCommand) {
  enterCity("rich");
  const int own = Uinfo::getUState();
  // Makes the record of a target. The four common fields are set after the extra ones are parsed,
  // so more is for fields such as state_owner or aim_pos.
  const auto land = [](int type, int state, const char* more = "{}") {
    Json row = Json::parse(more);
    for (const auto& [field, value] : {std::pair("land_type", type), {"state", state}, {"land_lv", 1}, {"castle_id", 1264255}}) row.set(field, value);
    return row;
  };
  // One row for each kind of order: the order, the command it must send, the arguments with {}
  // where the heroes belong, and the message he sees. CityWarJoined appears twice, because the
  // state of the castle decides between attacking and defending.
  const struct {
    AttackOrder order;
    const char *command, *arguments, *told;
  } kKinds[] = {
      {{AttackKind::Camp, land(201, 0)}, "doAtkCastle", "[1264255,{},1,201]", "武将已出击"},
      {{AttackKind::Camp, land(214, 0)}, "createAtkUserAct193Group", "[1264255,{}]", "武将已出击"},
      {{AttackKind::Camp, land(215, 0)}, "createAtkAct193", "[1264255,{},1,215]", "武将已出击"},
      {{AttackKind::LandWar, land(410, 0)}, "addToGroup", "[77,{}]", "已发起掠地"},
      {{AttackKind::LandWarJoined, land(410, 0, R"({"state_owner": 3})"), 5}, "addHeroToAreaBattle", "[5,{},1]", "已加入进攻队列"},
      {{AttackKind::LandWarDefended, land(410, 0, R"({"state_owner": 1})"), 5}, "addHeroToAreaBattle", "[5,{},2]", "已加入防守队列"},
      {{AttackKind::Help, land(10001, own)}, "heroHelpDefend", "[1264255,{},1]", "武将已出击"},
      {{AttackKind::CityWarJoined, land(10001, 3), "g5"}, "addToGroup", "[\"g5\",{}]", "已加入城战攻击部队"},
      {{AttackKind::CityWarJoined, land(10001, own), 5}, "addToDefGroup", "[5,{}]", "已加入城战防守部队"},
      {{AttackKind::StateWar, land(1101, own, R"({"aim_pos": 1264255})"), 5}, "addToGroup", "[5,{}]", "已加入国战攻击部队"},
      {{AttackKind::CapitalWar, land(1201, 3)}, "attendCenterCityWar", "[{}]", "已加入皇城血战"},
  };
  // A land war takes two requests: the first creates the battle and is answered with 77, and
  // addToGroup must then carry that 77 as its first argument.
  answer("createAreaBattle", ok(77));
  for (const auto& [order, command, arguments, told] : kKinds) {
    SCOPED_TRACE(told);
    answer(command, ok(0, 0));
    // The table is constant, so the order is copied before it gets its callback. The callback
    // counts in a variable of this round, which is why the dialog must be finished before the
    // round ends.
    AttackOrder watched = order;
    int done = 0;
    watched.done = [&done] { ++done; };
    open(watched);
    go();
    // The heroes go out as one quoted text: "[5,{},1]" becomes [5,"2000304,2000306",1]. The
    // pattern comes from the table at run time, hence fmt::runtime.
    EXPECT_EQ(sent(command).write(), fmt::format(fmt::runtime(arguments), R"("2000304,2000306")"));
    EXPECT_TRUE(says(told));
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(isShow("ModAtkCfg"));
    DialogManager.closeAllDialog();
    hostOf(Host::Info).closeAllDialog();
    // Several rows expect the same words, so the message of this round needs time to go, or the
    // next round could pass on it.
    pass(3);
  }
}

TEST_F(Attacks, TheirTargetHasTheNameInItsRecord) {
  enterCity("rich");
  // Which name wins depends on the type: 214, 215 and 1301 take castle_name2, while 10001 keeps
  // castle_name. 201 and 211 have a fixed name whatever the record says, and 215 falls back to one
  // when castle_name2 is absent. 211 tells its level by a word instead of a number.
  const std::pair<const char*, const char*> kNames[] = {
      {R"({"land_type": 214, "land_lv": 2, "castle_name2": "冰将军"})", "Lv.2 冰将军"},
      {R"({"land_type": 215, "land_lv": 2, "castle_name2": "叛将"})", "Lv.2 叛将"},
      {R"({"land_type": 215, "land_lv": 2})", "Lv.2 叛军"},
      {R"({"land_type": 1301, "land_lv": 2, "castle_name": "许昌", "castle_name2": "新都"})", "Lv.2 新都"},
      {R"({"land_type": 10001, "land_lv": 2, "castle_name": "白云", "castle_name2": "主城"})", "Lv.2 白云"},
      {R"({"land_type": 201, "land_lv": 2, "castle_name2": "山贼"})", "Lv.2 流寇"},
      {R"({"land_type": 211, "land_lv": 3, "castle_name2": "山贼"})", "高级黄巾军"},
  };
  for (const auto& [row, name] : kNames) {
    Json land = Json::parse(row);
    land.set("castle_id", 1264255);
    EXPECT_EQ(attackTarget({.land = land}, {land}).name, name);
  }
}

TEST_F(Attacks, AllHeroesFightTheBossAtOnce) {
  enterCity("rich");
  int done = 0;
  const AttackOrder order{.kind = AttackKind::WorldBoss, .land = Json::map({{"land_type", 213}}), .done = [&done] { ++done; }};
  // The refusal comes first because it leaves him in the city, where the second order can be
  // opened; the fight ends on the battle screen.
  const std::pair<Json, const char*> kAnswers[] = {{refuse("首领已撤退"), "City"}, {ok(sampleFight("boss", true)), "Battle"}};
  for (const auto& [reply, screen] : kAnswers) {
    SCOPED_TRACE(screen);
    answer("atkWorldBoss", reply);
    open(order);
    tap("btn_atk_type");
    pass(0.3);
    tap(cell("lines", 2));
    pass(0.3);
    EXPECT_TRUE(says("本次战斗最大出击武将数为4人！"));
    tap("btn_cfm");
    pass(0.5);
    EXPECT_EQ(numbers(sent("atkWorldBoss").el(1).text()).size(), 4u);
    // The callback must come after a refusal as well. Reading and clearing in one step lets the
    // second round count from 0; otherwise it would find 2.
    EXPECT_EQ(std::exchange(done, 0), 1);
    EXPECT_FALSE(isShow("ModAtkCfg"));
    EXPECT_EQ(GameUI::getCurUIName(), screen);
    hostOf(Host::Info).closeAllDialog();
  }
}

TEST_F(Attacks, HeroesStandInTheirLastOrder) {
  enterCity("rich");
  const AttackOrder order{AttackKind::Camp, Json::parse(R"({"land_type": 201, "land_lv": 1, "castle_id": 1264255})")};
  open(order);
  EXPECT_EQ(line(), "顾长风#1 聂无双 萧承影#2 诸葛砚 ");
  tap(part("slot_1")["touch"]);
  pass(0.3);
  // Numbers follow the places from left to right among those who go, so when the first stays at
  // home the next becomes number 1.
  EXPECT_EQ(line(), "顾长风 聂无双 萧承影#1 诸葛砚 ");
  tap(part("slot_2")["touch"]);                            // he is away
  tap(part("slot_1")["touch"]);
  pass(0.3);
  // Moving up changes places with the neighbour: the hero of slot 3 is then in slot 2, and the one
  // who is away drops to slot 3.
  tap(part("slot_3")["btn_moveup"]);
  pass(0.3);
  EXPECT_EQ(line(), "顾长风#1 萧承影#2 聂无双 诸葛砚 ");
  answer("doAtkCastle", ok(0, 0));
  go();
  open(order);
  EXPECT_EQ(line(), "顾长风#1 萧承影#2 聂无双 诸葛砚 ");
  tap("btn_atk_type");
  pass(0.3);
  tap(cell("lines", 1));
  pass(0.3);
  // This type leaves a number to the first hero alone; the second loses his, but the places stay
  // as they were.
  EXPECT_EQ(line(), "顾长风#1 萧承影 聂无双 诸葛砚 ");
  tap(part("slot_4")["btn_addsoldier"]);                   // he gathers: the map tells where
  pass(1);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  EXPECT_TRUE(part("MenuHero"));
}

TEST_F(Attacks, TheyEatOnTheWholeWay) {                    // also where an attack would be there sooner
  enterCity("rich");
  constexpr int kFarCastle = 1120080;
  const Json castle = Json::map({{"land_type", 10001}, {"land_lv", 5}, {"state", Uinfo::getUState()}, {"castle_id", kFarCastle}});
  open({AttackKind::Help, castle});
  // The food depends on the soldiers of both heroes whom the dialog has chosen by itself, so their
  // numbers are added up here.
  int64_t soldiers = 0;
  for (const int id : {2000304, 2000306}) soldiers += HeroOperate::getHeroByHid(id).soldiers();
  EXPECT_TRUE(says("04:59"));
  EXPECT_TRUE(says(fmt::format("消耗粮草:{}/", marchFood(battle_getDtTime(kFarCastle, {}, 10001), soldiers))));
}

TEST_F(Attacks, HisCastleIsSafeUntilTheyHaveLeft) {
  enterCity("rich");
  const AttackOrder order{AttackKind::CityWarJoined, Json::parse(R"({"land_type": 10001, "state": 3, "castle_id": 1264255})"), 5};
  const int64_t safe = getSvcTime() + 3600;
  Uinfo::setProtectTs(safe);
  answer("addToGroup", refuse("队伍已满"));
  open(order);
  go();
  EXPECT_TRUE(says("队伍已满"));
  EXPECT_EQ(Uinfo::getProtectTs(), safe);
  // The refusal leaves ModAtkCfg open. Once its message is closed the same order can be confirmed
  // again, without another open.
  hostOf(Host::Info).closeAllDialog();
  answer("addToGroup", ok());
  go();
  // 0 means no protection: it ends when the server has accepted the march, not when he agrees to
  // the question.
  EXPECT_EQ(Uinfo::getProtectTs(), 0);
}

TEST_F(Attacks, ACityWarGoesThreeWays) {
  // A way that is too short for the march has no time, which is written as -1.
  const auto times = [](int64_t march) {
    std::string all;
    for (int way = 1; way <= 3; ++way) all += fmt::format("{} ", warTime(way, march).value_or(-1));
    return all;
  };
  // In these rows the first way that is long enough takes just the march, and each later one 300
  // seconds more. A march of 300 fits the first; with 301 the first is out, the second takes 301
  // and the third 601.
  EXPECT_EQ(times(300), "300 600 900 ");
  EXPECT_EQ(times(301), "-1 301 601 ");
  EXPECT_EQ(times(601), "-1 -1 601 ");
  enterCity("rich");
  const Json few = Json::parse(R"({"use_count": 0, "max_count": 3, "cut_tili": 5})"),
             many = Json::parse(R"({"use_count": 3, "max_count": 3, "cut_tili": 5})");
  EXPECT_EQ(warCost(1, few).count, 0);
  // While use_count is below max_count the way alone is paid for: nothing for the first, 3 for the
  // third. With all three uses gone the third costs one more, 4.
  EXPECT_EQ(warCost(3, few).count, 3);                     // tokens
  EXPECT_EQ(warCost(3, many).count, 4);
  // Without any 11021 left the price is in stamina: 3 times the cut_tili of 5 makes 15, the sum
  // that the reply below takes.
  reduceItems({{11021, getItemNum(11021)}});
  EXPECT_EQ(warCost(3, few).count, 15);
  answer("createAtkUserGroup", ok(0, 15));
  open({AttackKind::CityWar, Json::parse(R"({"land_type": 10001, "land_lv": 5, "state": 3, "castle_id": 1264255})")});
  const int64_t stamina = getItemNum(STAMINA);
  tap(part("kind_3")["btn_chose"]);
  pass(0.3);
  EXPECT_TRUE(says("消耗体力:"));
  go();
  EXPECT_EQ(sent("createAtkUserGroup").el(3), Json(3));
  EXPECT_EQ(getItemNum(STAMINA), stamina - 15);
}

}  // namespace
