// What the player is told to do, where he is led, and what he is told about it.
#include "engine/time.h"
#include "game/bars/main_btn_bar.h"
#include "game/battle/log.h"
#include "game/battle/sample.h"
#include "game/city/building_manager.h"
#include "game/city/unlock_cards.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/tasks/guide.h"
#include "game/tasks/help.h"
#include "game/tasks/routes.h"
#include "game/tasks/script.h"
#include "game/tasks/story_fight.h"
#include "game/tasks/task_bar.h"
#include "game/world/land_look.h"
#include "game/world/map_lessons.h"
#include "game/world/overlays.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

struct Tasks : Stage {
  void give(std::string_view tasks) {                      // as the server does
    push(2, fmt::format("[{}]", tasks));
    pass(0.1);
  }
  std::string bar() const {                                // from above
    std::string all;
    const Widget list = part("list_task");
    for (const NodePtr& cell : list.node()->children()) all += Widget(cell)["lbl_task_desc"].text() + "; ";
    return all;
  }
};

TEST_F(Tasks, TheClockIsThatOfTheServer) {
  setenv("TZ", "IST-5:30", 1);
  tzset();
  enterCity();
  pass(1.5);
  EXPECT_EQ(text("lbl_serverTime"), "UTC+5:30 " + Time::text(getSvcTime(), "%Y-%m-%d %H:%M:%S"));
  unsetenv("TZ");
  tzset();
}

TEST(Scripts, AreReadWithoutWhatNobodyCanDo) {
  const auto read = [](std::string_view script) {
    std::string all;
    for (const GuideStep& step : readScript(script)) {
      all += std::to_string(step.kind);
      for (const int value : step.values) all += fmt::format("|{}", value);
      all += ";";
    }
    return all;
  };
  constexpr std::pair<const char*, const char*> kCases[] = {{"1|100;2|22;1|111", "1|100;2|22;1|111;"},
                                                            {"3|5;1|100", "1|100;"},
                                                            {"5|9", ""},
                                                            {"8;;x", ""},
                                                            {"1|100;", "1|100;"},
                                                            {"13|101|201", "13|101|201;"},
                                                            {"5|5", "5|5;"},
                                                            {"", ""}};
  for (const auto& [script, steps] : kCases) EXPECT_EQ(read(script), steps) << script;
  EXPECT_EQ(placesOpenedBy("1|3;4|21|21;13|101|201"), (std::vector{21, 101, 201}));
}

TEST_F(Tasks, StandInTheBarWithTheNextOneLowest) {
  enterCity();
  give(
      R"([{"step": 1310, "finished": 0}, {"step": 1410, "finished": 1, "doValue": 900, "needValue": "2|900"}, {"step": 169, "finished": 0}, {"step": 4711}])");
  EXPECT_EQ(bar(), "招募弓兵(900/900); ");
  EXPECT_FALSE(isShow("TaskShow"));                        // only the main task comes up by itself
  EXPECT_EQ(text("btn_task_switch"), "3");
  tap("btn_task_switch");
  EXPECT_EQ(bar(), "将仓库升至3级; 研究步兵操典; 招募弓兵(900/900); ");
  tap("btn_task_switch");
  std::string heard;
  session().on(EventName::TASK_NEW, [&](const Json& news) { heard += "new " + news["data"]["step"].text() + "; "; });
  session().on(EventName::TASK_FINISH, [&](const Json& news) { heard += "finished " + news["data"]["step"].text() + "; "; });
  session().on(EventName::TASK_NO_NEW, [&](const Json&) { heard += "none; "; });
  give("[]");
  give(R"([{"step": 169, "finished": 0}])");
  EXPECT_FALSE(part("btn_task_switch"));
  give(R"([{"step": 169, "finished": 1}, {"step": 1310, "finished": 1}])");
  EXPECT_EQ(heard, "none; new 169; finished 169; ");
  EXPECT_TRUE(isShow("TaskShow") && says("[主线] 研究步兵操典"));
  tap("btn_get");
  EXPECT_EQ(sent("getTaskReward"), Json::array({10000, 169}));
  EXPECT_FALSE(isShow("TaskShow"));
}

TEST_F(Tasks, PointOneWayAtATime) {
  enterCity("beginner");
  give(R"([{"step": 55, "finished": 0}, {"step": 1310, "finished": 0, "type": 103, "typeneed": "13|3"}])");
  pass(4);
  EXPECT_TRUE(cell("list_task", "将官府升至3级").has("guide_hand"));
  tap("btn_task_switch");
  tap(cell("list_task", "将仓库升至3级"));
  pass(4);
  EXPECT_FALSE(cell("list_task", "将官府升至3级").has("guide_hand"));
}

TEST_F(Tasks, TheirScriptWaitsUntilItCanBeSeen) {
  enterCity("beginner");
  showDialog("ModHelp");
  give(R"([{"step": 177, "finished": 0}, {"step": 1310, "finished": 1}])");       // whose reward he leaves for later
  give(R"([{"step": 177, "finished": 0}, {"step": 1310, "finished": 1}, {"step": 1410, "finished": 1}])");
  pass(1);
  EXPECT_FALSE(says("黄风岭是我大哥张角的地盘"));
  bool fought = false;
  playStoryFight(StoryFight::Robbers, [&] { fought = true; });
  pass(3);
  EXPECT_FALSE(says("黄风岭是我大哥张角的地盘"));
  tap("btn_quick");
  pass(3);
  EXPECT_TRUE(fought);
  EXPECT_TRUE(says("黄风岭是我大哥张角的地盘"));                         // though something else is done by now
}

TEST_F(Tasks, TheirScriptAndCardsWaitForEachOther) {
  enterCity("beginner");
  const auto show = [] { showCard(newFeature(FeatureType::WEAPON), [](const Fn& done) { done(); }); };
  show();
  give(R"([{"step": 177, "finished": 0}])");
  pass(2);
  EXPECT_TRUE(says("解锁新功能") && !says("黄风岭是我大哥张角的地盘"));
  tap("btn_get");
  pass(2);
  show();
  pass(2);
  EXPECT_TRUE(!says("解锁新功能") && says("黄风岭是我大哥张角的地盘"));
  tap("guide_talk");
  pass(1);
  EXPECT_TRUE(says("解锁新功能"));
}

TEST_F(Tasks, ShowTheirPlaceOnTheMap) {
  enterCity("beginner");
  constexpr struct {
    int type;
    const char *need, *place;
  } kCases[] = {{34, "2", "Lv.2 流寇"}, {34, "6", "Lv.2 流寇"}, {1000, "", "Lv.1 银矿"}, {35, "2", "Lv.2"}};   // those of level 6 come later
  for (const auto& [type, need, place] : kCases) {
    SCOPED_TRACE(place);
    leadTo({Json::map({{"type", type}, {"typeneed", need}})});
    pass(3);
    const Point at = World::centre();
    const Land* const land = World::landAt({static_cast<int>(at.x), static_cast<int>(at.y)});
    ASSERT_TRUE(land);
    EXPECT_TRUE(titleOf(*land).starts_with(place)) << titleOf(*land);
    EXPECT_TRUE(overlays::find("look", land->castleId()).node()->child("guide_hand"));
  }
}

TEST_F(Tasks, ResearchThatTheAcademyDoesNotTeachYetIsCalledSo) {
  enterCity("beginner");
  leadTo({Json::map({{"type", 25}, {"typeneed", "601"}})});
  pass(1);
  EXPECT_TRUE(says("仓廪学需太学院4级才可研究"));
}

TEST_F(Tasks, LeadToWhereTheyAreDone) {
  enterCity();
  constexpr struct {
    int type;
    const char *need, *opens;
  } kCases[] = {{5, "3", "MapPve "},
                {23, "25", "HeroStore "},
                {28, "23", "PlayerGuider "},
                {36, "4", "HeroModNext "},
                {1008, "25|5", "HeroModNext "},
                {1015, "", "ModTask "},
                {100004, "", "Office "},
                {100027, "", "ChangeNameFree "},
                {100030, "", "Office "},
                {100031, "", "StateOfficeUp "},
                {100029, "", "ModTech "},
                {10, "", "WeaponMod "},
                {100006, "", ""},
                {1007, "4|10", ""},
                {4711, "", ""}};
  for (const auto& [type, need, opens] : kCases) {
    leadTo({Json::map({{"type", type}, {"typeneed", need}})});
    pass(0.2);
    EXPECT_EQ(opened(), opens) << type;
  }
  leadTo({Json::map({{"type", 2}, {"typeneed", "1|1"}})});
  pass(10);
  EXPECT_TRUE(part("fields_101").has("guide_hand"));       // for as long as he reads
  tap("fields_101");
  EXPECT_FALSE(part("fields_101").has("guide_hand"));
  leadTo({Json::map({{"type", 103}, {"typeneed", "13|30"}})});
  pass(0.6);
  EXPECT_TRUE(part("btn_up") && !isShow("ModUpgrade"));    // he presses it himself
  leadTo({Json::map({{"type", 34}, {"typeneed", "2"}})});
  pass(1);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  leadTo({Json::map({{"type", 100040}})});
  EXPECT_TRUE(part("btn_tocity").has("guide_hand"));
}

TEST_F(Tasks, TheirScriptSurvivesWhateverHappens) {
  enterCity();
  playGuide("1|1;16;1|2;2|4711;1|6");
  pass(0.2);
  EXPECT_TRUE(says("主公，您终于来了！"));
  EXPECT_EQ(outOfReach(*part("btn_toworld").node()), "it lies below guide_talk");         // not now: the touch goes to the speech
  tap("guide_talk");
  pass(1);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
  EXPECT_TRUE(says("有了军营，还需要士兵。"));
  openDialog("guide_n1", "等一等");                           // somebody else has something to say
  tap("Panel_text"), pass(0.2);
  EXPECT_TRUE(says("等一等"));
  tap("Panel_text"), pass(0.2);
  EXPECT_TRUE(says("流寇正在城外煮鸡"));                               // a place that isn't there keeps nobody waiting
  playGuide("12;14;1|17");
  DialogManager.closeAllDialog();
  answer("getBuildingInfo", refuse("")), answer("getAllResBuildingInfo", refuse(""));
  playGuide("12;14;1|17");
  pass(0.5);
  EXPECT_TRUE(says("黄风岭是我大哥张角的地盘"));
}

TEST_F(Tasks, SomethingElseCanFollowASpeech) {
  enterCity();
  std::string heard;
  for (const char* const box : {"guide_n1", "guide_n2"}) openDialog(box, "?", [&heard, box] { heard += box; });
  afterSpeech("guide_n2", [&heard] { heard += "else "; });
  tap("guide_talk");
  tap("guide_talk");
  EXPECT_EQ(heard, "else guide_n1");
}

TEST_F(Tasks, WhatTheServerHidesForTheirScriptShowsInTheEnd) {
  enterCity();
  constexpr int kBarracks = 21, kMine = 401;
  push(41, fmt::format(R"([{{"building_pos": {}}}, {{"building_pos": {}}}])", kBarracks, kMine));
  showDialog("ModHelp");
  give(R"([{"step": 280, "finished": 0}])");
  give(R"([{"step": 280, "finished": 1}])");               // done before its script could run
  EXPECT_FALSE(BuildingManager::checkBuildingHide(kMine));
  DialogManager.closeAllDialog();
  push(41, fmt::format(R"([{{"building_pos": {}}}])", kBarracks));
  playGuide("4|21|21");
  pass(0.2);
  EXPECT_TRUE(says("获得新建筑 [步兵营]"));                        // though it comes with its first level
  tap("btn_get"), pass(4);
  EXPECT_FALSE(BuildingManager::checkBuildingHide(kBarracks));
  push(41, fmt::format(R"([{{"building_pos": {}}}])", kBarracks));
  playGuide("4|21|21");                                    // he has been told
  pass(0.2);
  EXPECT_FALSE(says("获得新建筑") || BuildingManager::checkBuildingHide(kBarracks));
  doLogout();                                              // another lord may have his number by now, in a game begun anew
  pass(0.1);
  enterCity("rich");
  push(41, fmt::format(R"([{{"building_pos": {}}}])", kBarracks));
  playGuide("4|21|21");
  pass(0.2);
  EXPECT_TRUE(says("获得新建筑"));
}

TEST_F(Tasks, ANewLevelLeadsToABuildingOnceHeLooksAtHisCity) {
  enterCity();
  answer("getGuide2Step", Json::parse("[1, []]"));
  refetch(session(), {InfoType::NOTTASKGUIDE});
  showBattle(sampleFight());
  pass(0.2);
  tap("btn_go");
  EventCenter::dispatchEvent(EventName::PLAYER_LV_UP, Json::map({{"oldLv", 125}, {"lv", 126}}));
  pass(2);
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
  tap("btn_quick");
  pass(0.2);
  tap("BattleAfter");
  GameUI::switchUI("MapModNext");
  pass(3);
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  GameUI::switchUI("City");
  showDialog("Storage");
  pass(3);
  EXPECT_FALSE(isShow("NewFocusGuide"));
  DialogManager.closeAllDialog();
  pass(3);
  EXPECT_TRUE(isShow("NewFocusGuide"));
}

TEST(Help, TurnsByNumberAndKnowsTheStageOfAnActivity) {
  std::vector<Json> pages;
  for (const int id : {1001, 3001, 2001}) pages.push_back(Json::map({{"id", id}}));
  EXPECT_EQ(neighbourOf(pages, 3001, -1)["id"].whole(), 2001);
  EXPECT_EQ(neighbourOf(pages, 1001, 1)["id"].whole(), 2001);
  EXPECT_FALSE(neighbourOf(pages, 3001, 1));
  constexpr std::array<int64_t, 3> kStages[] = {{180, 0, 1}, {180, 2200, 1}, {180, 3150, 2}, {180, 3250, 3250}, {180, 4000, 3}, {139, 3150, 1}};
  for (const auto& [activity, step, stage] : kStages) EXPECT_EQ(helpStage(Json::map({{"aid", activity}, {"step", step}})), stage) << step;
}

TEST_F(Tasks, TheHelpLeadsBackToItsOutline) {
  enterCity();
  showDialog("ModHelp", 3003);
  EXPECT_EQ(text("lbl_title"), "背包");
  const auto entry = [this](int number) { return cell("list_help", number)["title"].text(); };
  tap("btn_back");
  EXPECT_EQ(entry(1), "仓库");
  tap("btn_back"), tap("btn_back");
  EXPECT_EQ(entry(1) + entry(8) + entry(9), "城市建筑反馈和意见");         // outside of an imperial season
  showDialog("ModHelp", 12001);
  tap("btn_next");
  EXPECT_TRUE(says("没有更多帮助了"));
}

TEST_F(Tasks, TheMapIsExplainedOnceAndOnlyToTheYoung) {
  enterCity("beginner");
  int opened = 0;
  const auto look = [&](MapLesson lesson) { explainFirst(lesson, [&opened] { ++opened; }), pass(0.2); };
  look(MapLesson::Resource);
  EXPECT_TRUE(says("您发现了一块") && opened == 0);
  tap("Panel_text");
  EXPECT_EQ(opened, 1);
  look(MapLesson::Resource), look(MapLesson::None);
  EXPECT_EQ(opened, 3);
}

TEST_F(Tasks, SeveralLevelsAreRewardedOneAfterTheOther) {
  asPlayer([](server::Player& player) { player.world.set("levelReward", 124); });
  enterCity();
  const int64_t gold = getItemNum(GOLD);
  for (const int level : {124, 125}) {
    ASSERT_TRUE(isShow("player_lv_up"));
    EXPECT_EQ(text("lbl_lv"), std::to_string(level));
    push(9);                                               // while he looks at the reward
    if (level == 124)
      tap("btn_confirm");
    else
      leaveTopDialog();                                    // the escape key takes it as well: there is no other way out
    pass(0.3);
  }
  pass(2);
  EXPECT_FALSE(isShow("player_lv_up"));
  EXPECT_EQ(getItemNum(GOLD), gold + 40);
}

}  // namespace
