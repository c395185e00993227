// Fights as the player sees them: from the page before to the city, whatever the log says.
#include "game/battle/advice.h"
#include "game/battle/frame.h"
#include "game/battle/hero_gain.h"
#include "game/battle/loot.h"
#include "game/battle/sample.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/marks.h"
#include "game/core/session.h"
#include "game/platform/user.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/session_loading.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

class Battles : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    session().on(EventName::BATTLE_CLOSE, [this](const Json&) { ++left; });
  }
  void watch(const Json& log, const Watching& how = {}) {
    showBattle(log, how);
    pass(0.2);
  }
  static Json mission(int number, bool won = true) {
    Json log = sampleFight("pve", won);
    log.set("mid", number);
    return log;
  }
  void expectHome() {
    pass(0.2);
    EXPECT_EQ(GameUI::getCurUIName(), "City");
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(VariantMark::blockAutoShow.flag());
    left = 0;
  }
  int left = 0;
};

TEST_F(Battles, ArePlayedFromTheFirstPageToTheCity) {
  watch(sampleFight());
  EXPECT_TRUE(isShow("BattleBefore"));
  EXPECT_TRUE(says("石破天"));
  showBattle(sampleFight("boss"));                         // a second one is not shown
  pass(10.5);                                              // it begins by itself
  EXPECT_FALSE(isShow("BattleBefore"));
  EXPECT_EQ(text("hpText"), "5,800");
  pass(4);
  EXPECT_EQ(text("hpText"), "5,058");
  for (const char* speed : {"X 2", "X 4", "X 1", "X 2", "X 4"}) {
    tap("img_play");
    EXPECT_EQ(text("lbl_play"), speed);
  }
  pass(9);
  ASSERT_TRUE(isShow("BattleAfter"));
  EXPECT_TRUE(says("银币 *124K"));
  tap("BattleAfter");
  expectHome();
}

TEST_F(Battles, OfTheTutorialHaveNoPages) {
  int ended = 0;
  watch(sampleFight(), {.then = [&] { ++ended; }});
  EXPECT_FALSE(isShow("BattleBefore"));
  tap("btn_quick");
  pass(kUpdate);
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(isShow("BattleAfter"));
  expectHome();
}

TEST_F(Battles, OfTheCampaignAreSkippedWithVip) {
  logIn("beginner");
  SetUp();
  watch(mission(12));
  tap("btn_go");
  EXPECT_FALSE(part("btn_quick"));
  EXPECT_FALSE(leaveTopDialog());                          // he is asked about the login, as anywhere
  GameUI::switchUI("City");
  pass(0.2);
  watch(mission(13));
  tap("btn_go");
  EXPECT_TRUE(says("VIP2可跳过战斗"));
  EXPECT_TRUE(leaveTopDialog());                           // the escape key does what the button does
  pass(0.3);
  EXPECT_TRUE(says("充值游戏，提升VIP到2级可跳过战斗"));
  tap("btn_yes");
  pass(0.3);
  EXPECT_FALSE(isShow("BattleAfter"));
  tap("img_play");
  EXPECT_TRUE(part("btn_yes"));
  pass(60);
  EXPECT_FALSE(part("btn_yes")) << "the fight is over, and the question with it";
  tap("btn_city");
  pass(0.5);
  EXPECT_TRUE(says("充值游戏，提升VIP到2级可跳过战斗"));
}

TEST_F(Battles, EndInTheCityWhateverTheLogSays) {
  Json broken = sampleFight(), cut = sampleFight();
  broken.set("roundInfos", Json::parse(R"([{"atk": {"heroPos": 7}, "def": {}}])"));
  cut.remove("hero_info");
  const std::pair<Json, bool> cases[] = {
      {broken, true}, {cut, true}, {Json::parse("{}"), false}, {Json::parse(R"({"version": 3, "type": "no", "roundInfos": 5})"), false}};
  for (const auto& [log, told] : cases) {
    SCOPED_TRACE(log.write());
    watch(log);
    tap("btn_go");
    pass(0.3);
    EXPECT_EQ(says("很抱歉，战斗发生了错误"), told);
    if (told) tap("btn1");
    pass(0.3);
    ASSERT_TRUE(isShow("BattleAfter"));
    tap("BattleAfter");
    expectHome();
    takeErrors();
  }
}

TEST_F(Battles, BringTheirLootOnce) {
  const auto silver = [] { return getItemNum(SILVER); };
  answer("getUserResource", Json::array({0}));             // it knows nothing of these fights
  Json plans = mission(30);
  plans.set("respieceinfo", Json::parse(R"([[{"itemid": 1, "count": 5}], [], [{"itemid": 1, "count": 7}]])"));
  plans.set("heroinfo", Json::parse(R"([{"itemid": 12, "count": {"h_id": -1}}, {"itemid": 12, "count": {"h_id": -2}}])"));
  const std::tuple<const char*, Json, Watching, int64_t> cases[] = {{"a mission", mission(30), {}, 124500},
                                                                    {"an old one", mission(30), {.fought = false}, 0},
                                                                    {"a sweep", mission(30), {.sweep = 30}, 124500},
                                                                    {"a sweep for plans", plans, {.sweep = 30, .plans = true}, 12},
                                                                    {"on the map, where pushes bring it", sampleFight("wild"), {}, 0}};
  for (const auto& [name, log, how, gained] : cases) {
    SCOPED_TRACE(name);
    const int64_t before = silver();
    watch(log, how);
    if (!how.sweep) tap("btn_go"), tap("btn_quick"), pass(0.2);
    ASSERT_TRUE(isShow("BattleAfter"));
    EXPECT_EQ(silver(), how.sweep ? before + gained : before);
    EXPECT_EQ(static_cast<bool>(part("pnl_star")), !how.plans);
    if (how.plans) EXPECT_TRUE(says("可上阵") && says("未开启")) << "places without a hero";
    DialogManager.closeAllDialog();
    expectHome();
    EXPECT_EQ(silver(), before + gained);
  }
}

TEST_F(Battles, BringNoLootTwiceWhenTheServerTellsOfItMeanwhile) {
  constexpr int kBlueprint = 30006;
  answer("getUserResource", Json::parse(R"([1, {"num_coin": 500000}])"));
  Json log = mission(30);
  log.set("rob_info", Json::parse(R"([{"itemid": 1, "count": 5}, {"itemid": 30006, "count": 2}])"));
  const int64_t blueprints = getItemNum(kBlueprint);       // the local game knows nothing of this fight
  watch(log);
  push(49, "500000,0,0,0");
  tap("btn_go"), tap("btn_quick"), pass(0.2);
  DialogManager.closeAllDialog();
  expectHome();
  EXPECT_EQ(getItemNum(SILVER), 500000);
  EXPECT_EQ(getItemNum(kBlueprint), blueprints);
}

TEST_F(Battles, WithTheWorldBossLeadBackToTheMap) {
  watch(sampleFight("boss", false));
  tap("btn_go"), tap("btn_quick"), pass(0.3);
  EXPECT_TRUE(says("战斗收获"));
  EXPECT_TRUE(says("此战斩杀首领士兵15,600名"));
  tap("BattleAfter");
  pass(0.3);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  EXPECT_EQ(left, 1);
}

TEST_F(Battles, AReplayEndsWhereItWasOpenedOrInTheCity) {
  for (const auto& [button, screen] : {std::pair{"btn_city", "City"}, {"", "MapModNext"}}) {
    GameUI::switchUI("MapModNext");
    pass(0.5);
    watch(mission(30), {.fought = false});
    tap("btn_go");
    EXPECT_TRUE(leaveTopDialog());
    pass(0.3);
    if (*button)
      tap(button);
    else
      DialogManager.closeAllDialog();
    pass(0.3);
    EXPECT_EQ(GameUI::getCurUIName(), screen);
  }
}

TEST_F(Battles, LootIsShownInRows) {
  constexpr int64_t kMe = 7;
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"merged, the lord's experience first", R"({"rob_info": [{"itemid": 1, "count": 100}, {"itemid": 11, "count": 50}, {"itemid": 1, "count": 20},
          {"itemid": 12, "count": {"h_id": 5}}, {"itemid": 0, "count": 5}]})",
       "主公经验 *50|银币 *120|"},
      {"only his own, and what was really taken",
       R"({"btype": 99, "rob_info": [{"itemid": 1, "count": 9, "uid": 7, "realRob": 4}, {"itemid": 2, "count": 9, "uid": 8}]})", "银币 *4|"},
      {"all of it else", R"({"btype": 98, "rob_info": [{"itemid": 1, "count": 9, "uid": 8}]})", "银币 *9|"},
      {"books each for itself", R"({"rob_info": [{"itemid": 700, "count": {"mb_id": 101}}, {"itemid": 700, "count": {"mb_id": 101}}]})", nullptr},
      {"what nobody knows is left out", R"({"rob_info": [{"itemid": 987654, "count": 1}, {"itemid": 3, "count": 1}]})", "粮草 *1|"}};
  for (const auto& [name, log, shown] : cases) {
    std::string all;
    const Items rows = lootRows(Json::parse(log), kMe);
    for (const Item& item : rows) all += lootText(item) + "|";
    if (shown)
      EXPECT_EQ(all, shown) << name;
    else
      EXPECT_EQ(rows.size(), 2) << name;
  }
  const PlanFights plans = planFights(
      Json::parse(R"({"respieceinfo": [[{"itemid": 30001, "count": 1}, {"itemid": 1, "count": 5}], [], [{"itemid": 30001, "count": 2}]]})"));
  EXPECT_EQ(plans.each.size(), 3);
  EXPECT_FALSE(plans.each[1]);
  EXPECT_EQ(plans.sum[0].count, 3);
  EXPECT_EQ(plans.sum[1].count, 5);
}

TEST_F(Battles, PlacesBesideTheField) {
  using Row = std::array<std::optional<WaitingHero>, 3>;
  const std::tuple<int, int, Row> cases[] = {{5, 0, {{{{1}}, {{2}}, {{3}}}}},
                                             {5, 2, {{{{3}}, {{4}}, {{0, true}}}}},
                                             {3, 3, {{{{0, true}}, {{1, true}}, {{2, true}}}}},
                                             {1, 0, {}},
                                             {2, 1, {{{{0, true}}, {}, {}}}}};
  for (const auto& [heroes, now, row] : cases) EXPECT_EQ(waitingHeroes(heroes, now), row) << heroes << " " << now;
}

TEST_F(Battles, ADefeatIsFollowedByAdvice) {
  logIn("beginner");
  SetUp();
  watch(mission(8, false));                                // he can't study for more soldiers yet
  tap("btn_go");
  pass(60);
  EXPECT_TRUE(says("的等级偏低"));
  tap("btn_power");
  pass(0.3);
  changing(InfoType::BUILDING) = Json::array();
  tap("btn_go");                                           // he has pills, so he needs no shop
  pass(0.5);
  EXPECT_TRUE(isShow("UseItem_hero_exp"));
  DialogManager.closeAllDialog();
  showDialog("PromotePower", 1, Json::array({2000038, 25}));
  tap("btn_go");
  pass(0.5);
  EXPECT_EQ(text("lbl_name"), "王二虎");                      // the weaker one
  DialogManager.closeAllDialog();
  watch(mission(9, false));
  tap("btn_go");
  pass(60);
  EXPECT_TRUE(says("研究点兵术1级"));
  tap("btn_power");
  pass(0.3);
  EXPECT_TRUE(says("【研究科技：点兵术1级】，增加士兵排数"));
  tap("btn_close");
  tap("btn_ad");
  pass(0.5);
  EXPECT_TRUE(isShow("ModTech"));
  EXPECT_EQ(GameUI::getCurUIName(), "City");
}

TEST_F(Battles, AdviceNamesAHeroWhereverItsTextDoes) {
  for (const char* const text : {"武将|%c#255,204,0|的等级偏低", "武将%c的等级偏低", "%c#255,204,0|的等级偏低"}) {
    answer("getServerCfg", ok(Json::map({{"cfg_strong", Json::array({Json::map({{"id", 1}, {"stronghope_ele", "hope_herolv"}, {"desc", text}})})},
                                         {"cfg_strong_hope", Json::array({Json::map({{"mid", 9}, {"hope_herolv", 999}})})}})));
    ConfigData::initServerCfg();
    pass(0.1);
    const std::string shown = plain(adviceFor(9).text), name = ConfigData::getHeroName(HeroOperate::ids(Duty::Army)[0]);
    EXPECT_TRUE(shown == "武将" + name + "的等级偏低" || shown == name + "的等级偏低") << shown;
  }
}

TEST_F(Battles, ADefenderIsAdvisedAboutHisOwnHeroes) {
  constexpr int kOwn = 2000305, kAllys = 2000304, kRebels = 2000306;     // he has all three of them
  watch(mission(139, false));                              // advice is about that
  tap("btn_go"), tap("btn_quick"), pass(0.3);
  DialogManager.closeAllDialog();
  pass(0.3);
  Json log = sampleFight("wild_atk");
  const auto hero = [](int id, int64_t uid) { return Json::map({{"h_id", id}, {"uid", uid}, {"h_blood_before", 900}}); };
  log.set("hero_info", Json::map({{"atk_hero", Json::array({hero(kRebels, 0)})},
                                  {"def_hero", Json::array({hero(kAllys, 5), hero(kOwn, User::profile().uid())})}}));
  watch(log);
  tap("btn_go"), tap("btn_quick"), pass(0.3);
  tap("btn_power");
  pass(0.3);
  EXPECT_TRUE(cell("slots", 1)["name"].text().ends_with(ConfigData::getHeroName(kOwn)) && !cell("slots", 2)) << shownTexts();
}

}  // namespace
