// What is being built and made in the city, from its start to its end, against the local game.
#include "engine/time.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/jobs.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/player/local_cache.h"
#include "game/player/soldier_operate.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

using namespace EventName;
constexpr int kWall = BuildingType::WALL, kPalace = BuildingType::PALACE;

class Queues : public Stage {
 protected:
  void enter() {
    enterCity();
    for (const Event event : {BUILDING_START, BUILDING_FINISH, DELETE_START, DELETE_FINISH, TRANSFORM_START, TRANSFORM_FINISH})
      session().on(event, [this, event](const Json& row) {
        heard += fmt::format("{} {}:{} ", event.name, row["building_pos"].whole(), row["building_level"].whole());
      });
  }
  std::string take() { return std::exchange(heard, ""); }
  // What the server says of the first queue from now on, and at once.
  void rows(const char* first, const char* second = "") {
    BuildingTeam::take(Json::parse(fmt::format("[{{\"team_id\": 1, {}}}{}]", first, *second ? fmt::format(", {{\"team_id\": 2, {}}}", second) : "")));
  }

  std::string heard;
};

TEST_F(Queues, BuildUntilTheServerSaysThatItIsDone) {
  enter();
  const int level = Uinfo::getBuildingLvByType(kPalace);
  const int64_t wood = getItemNum(ResType::WOOD);
  bool agreed = false;
  BuildingTeam::startBuilding(session(), kPalace, [&] { agreed = true; });
  pass(0.3);
  EXPECT_TRUE(agreed);
  EXPECT_EQ(take(), fmt::format("building_start {}:{} ", kPalace, level));
  EXPECT_LT(getItemNum(ResType::WOOD), wood);
  EXPECT_EQ(BuildingTeam::workAt(kPalace), BuildingState::UNDER_BUILT);
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::Used);

  BuildingTeam::startBuilding(session(), BuildingType::LIBRARY, [&] { FAIL() << "both are at work"; });
  pass(0.3);
  EXPECT_TRUE(says("两支建造队都在忙") && !isShow("BuildingTeamAdd")) << "a longer lease of the second one builds nothing";
  answer("doBuildingLvUp", Json::array({2}));              // as while there is one alone
  BuildingTeam::startBuilding(session(), BuildingType::LIBRARY);
  pass(0.3);
  EXPECT_TRUE(isShow("BuildingTeamAdd"));
  DialogManager.closeAllDialog();

  const int64_t gold = getItemNum(GOLD), price = BuildingTeam::getQuickBuildGold(kPalace);
  BuildingTeam::quickBuild(kPalace);
  pass(0.3);
  EXPECT_EQ(times("BuildingLvUpNowCharge"), 0);            // he is asked first
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(take(), fmt::format("building_finish {}:{} ", kPalace, level + 1));
  EXPECT_EQ(getItemNum(GOLD), gold - price);
  EXPECT_EQ(Uinfo::getBuildingLvByType(kPalace), level + 1);
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::Free);
}

TEST_F(Queues, EndAnyJobWithItemsOrGold) {
  enter();
  BuildingTeam::startBuilding(session(), kPalace);
  pass(0.3);
  for (const int pos : {kPalace, int(BuildingType::BARRACKS_FOOT)}) {
    const int64_t left = jobAt(pos)->end, items = getItemNum(13001);
    int done = 0;
    shortenJob(session(), jobAt(pos), 13001, [&] { ++done; });
    pass(0.3);
    EXPECT_NEAR(static_cast<double>(left - jobAt(pos)->end), 300, 1);
    EXPECT_EQ(getItemNum(13001), items - 1);

    const int64_t price = jobAt(pos)->price, held = getItemNum(GOLD);
    const Deal deal{.question = {.text = runs("花费{1}元宝可立刻完成", {}, {price})}, .checkFirst = true};
    finishJob(session(), jobAt(pos), deal, [&](bool ok) { done += ok; });
    pass(0.1);
    EXPECT_TRUE(says(fmt::format("花费{}元宝可立刻完成", price)));
    tap("btn_yes");
    pass(0.5);
    EXPECT_EQ(getItemNum(GOLD), held - price);
    EXPECT_FALSE(jobAt(pos));
    EXPECT_EQ(done, 2);
  }
  finishJob(session(), jobAt(kWall), {});
}

TEST_F(Queues, TurnTheMilitiaIntoOtherSoldiers) {
  enter();
  BuildingTeam::startTransform(session(), BuildingType::BARRACKS_MILITIA, {}, SoldierType::RIDER);
  pass(0.3);
  EXPECT_EQ(take(), "transform_start 27:14 ");
  EXPECT_EQ(BuildingTeam::workAt(BuildingType::BARRACKS_MILITIA), BuildingState::TRANSFORM);
  EXPECT_EQ(SoldierOperate::getMilitiaType(), SoldierType::RIDER);
}

TEST_F(Queues, TakeAHelpThatMonstersHaveLeft) {
  enter();
  const int64_t left = BuildingTeam::getLeftTime(kWall);
  const int before = times("getBuildingTeamInfo");
  push(45, R"({"dropFreeAcc": 1})");
  push(45, R"({"dropFreeAcc": 2})");                       // for recruits
  pass(0.3);
  EXPECT_EQ(times("getBuildingTeamInfo"), before + 1);
  ASSERT_TRUE(BuildingTeam::getDropAccFree(kWall));
  BuildingTeam::quickBuildByMonster(1, kWall);
  pass(0.3);
  EXPECT_NEAR(static_cast<double>(BuildingTeam::getLeftTime(kWall)), static_cast<double>(left - 300), 2);
  EXPECT_FALSE(BuildingTeam::getDropAccFree(kWall));
}

TEST_F(Queues, ShowOnTheirBuildingsWhatHasBecomeFree) {
  enter();
  const auto canUp = [this](int building) { return part(fmt::format("name_{}", building))["Image_lvup"].shown(); };
  EXPECT_TRUE(canUp(BuildingType::LIBRARY) && canUp(BuildingType::WAREHOUSE) && !canUp(BuildingType::MARKET));
  const std::string library = R"("isused": 1, "building_pos": 11, "building_type": 11, "building_level": 25, "finish_left_ts": 200)";
  rows(library.c_str());
  pass(1);
  EXPECT_FALSE(canUp(BuildingType::LIBRARY) || part("btn_free"));
  tap("pnl_1");                                            // leads to it
  pass(1);
  const Point academy = part("map").node()->toWorld({1407, 1290});
  EXPECT_NEAR(academy.x, 375, 1);
  EXPECT_NEAR(academy.y, 577, 1);
  rows((library + R"(, "do_free": 1)").c_str());
  pass(1);
  tap("btn_free");
  pass(0.2);
  EXPECT_EQ(sent("BuildingLvUpNowFree").el(1).whole(), 11);
}

TEST_F(Queues, CountDownAndAskOnceForTheEnd) {
  enter();
  std::string left;
  session().on(BUILDING_TIME_UPDATE, [&](const Json& time) { left += time["leftTime"].text() + " "; });
  for (const char* const command : {"getBuildingTeamInfo", "getAutoBuildingLvUpInfo"}) answer(command, Json());   // never
  const int before = times("getBuildingTeamInfo");
  rows(R"("isused": 1, "building_pos": 14, "building_type": 14, "building_level": 5, "finish_left_ts": 2)");
  pass(4);
  EXPECT_EQ(left, "1 0 -1 -2 ");
  EXPECT_EQ(times("getBuildingTeamInfo"), before + 1);
}

TEST_F(Queues, KeepUpWithTheClockWhenTheDeviceHasSlept) {
  enter();
  const int64_t wall = BuildingTeam::getLeftTime(kWall), soldiers = ProduceTeam::getLeftTime("camp_1");
  Time::advance(600);
  pass(1.5);
  EXPECT_NEAR(static_cast<double>(wall - BuildingTeam::getLeftTime(kWall)), 601, 1);
  EXPECT_NEAR(static_cast<double>(soldiers - ProduceTeam::getLeftTime("camp_1")), 601, 1);
}

TEST_F(Queues, GoOnByThemselvesWhileTheirLordIsAway) {
  enter();
  Time::advance(2 * 3600);                                 // the wall is done
  pass(1);
  ask(session(), Request("enableAutoBuildingLvUp"), {});
  pass(0.5);
  const auto left = [this] {
    int64_t count = 0;
    ask(session(), Request("getAutoBuildingLvUpInfo"), [&](const Reply& reply) { count = reply.el(2)["left_count"].whole(); });
    pass(0.2);
    return count;
  };
  const int64_t before = left();
  logIn("ally");
  Time::advance(24 * 3600);
  pass(1);
  logIn("rich");
  EXPECT_LT(left(), before - 2);                           // more than the two queues have begun with
}

TEST_F(Queues, GoOnByThemselvesOnceTheirWorkCanBePaid) {
  enter();
  const auto give = [this](int64_t wood) { asPlayer([wood](server::Player& player) { player.set("getUserResource", "num_wood", wood); }); };
  give(0);
  tap("auto_build");
  pass(0.5);
  EXPECT_EQ(part("auto_build")["lbl_state"].text(), "建造中");   // the wall is being raised, and the other queue waits
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::Free);
  EXPECT_TRUE(says("工匠们在为主公的任务攒银币和木材"));
  give(3'000'000);                                         // enough for the palace, which his task asks for
  pass(35);
  EXPECT_NE(BuildingTeam::listState(2), BuildingTeam::State::Free);
}

TEST_F(Queues, AskAgainAfterAFailure) {
  enter();
  answer("getBuildingTeamInfo", refuse(""));
  const int before = times("getBuildingTeamInfo");
  rows(R"("isused": 1, "building_pos": 14, "building_type": 14, "building_level": 5, "finish_left_ts": 0)");
  pass(9);
  EXPECT_EQ(times("getBuildingTeamInfo"), before + 1);
  pass(4);
  EXPECT_EQ(times("getBuildingTeamInfo"), before + 2);

  answer("getBuildingTeamInfo",
         ok(Json::array({Json::map(
             {{"team_id", 1}, {"isused", 1}, {"building_pos", 14}, {"building_type", 14}, {"building_level", 5}, {"finish_left_ts", -1}})})));
  passLong(60);
  EXPECT_LT(times("getBuildingTeamInfo"), before + 16) << "a job that stays is asked for less and less often";
}

TEST_F(Queues, TellWhatHasChanged) {
  enter();
  const char* const idle = R"("isused": 0)";
  const struct {
    const char *before, *now, *events;
  } cases[] = {
      {idle, R"("isused": 1, "building_pos": 102, "building_type": 1, "building_level": 101)", "building_start 102:34 "},
      {idle, R"("isused": 1, "is_alter": 1, "building_pos": 102, "building_type": 2, "building_level": 9)", "transform_start 102:9 "},
      {idle, R"("isused": 1, "is_delete": 1, "building_pos": 102, "building_type": 2, "building_level": 9)", "delete_start 102:8 "},
      {R"("isused": 1, "is_delete": 1, "building_pos": 102)", R"("isused": 0, "is_delete": 1)", "delete_finish 102:0 "},
      {R"("isused": 1, "is_alter": 1, "building_pos": 102)", R"("isused": 0, "is_alter": 1)", "transform_finish 102:0 "},
      {R"("isused": 1, "is_alter": 1, "building_pos": 102)", idle, "building_finish 102:0 "},
      {R"("isused": 1, "building_pos": 10, "building_level": 5)", R"("isused": 1, "building_pos": 11, "building_level": 3)",
       "building_finish 10:5 building_start 11:2 "},
      {R"("isused": 1, "is_delete": 1, "building_pos": 102)", R"("isused": 1, "building_pos": 11, "building_level": 3)",
       "delete_finish 102:0 building_start 11:2 "},
      {R"("isused": 1, "building_pos": 10, "building_level": 5)", R"("isused": 1, "do_free": 1, "building_pos": 10, "building_level": 5)", ""}};
  for (const auto& [before, now, events] : cases) {
    rows(idle), rows(before), take();
    rows(now);
    EXPECT_EQ(take(), events) << before << " -> " << now;
  }
  takeErrors();                                            // some rows name no building, and so none of the configuration
  BuildingTeam::take(Json::parse(R"([{"team_id": 3}, {"team_id": 1, "isused": 1, "building_pos": 14, "building_type": 14, "building_level": 2}])"));
  EXPECT_EQ(BuildingTeam::workAt(kWall), BuildingState::UNDER_BUILT);          // one wrong row spoils no other
  EXPECT_EQ(takeErrors().size(), 1u);
}

TEST_F(Queues, CostTwoGoldForEachMinuteUnlessTheEndIsFree) {
  enter();
  constexpr std::pair<int, int> kPrices[] = {{61, 4}, {60, 2}, {1, 2}, {0, 0}};
  for (const auto& [seconds, price] : kPrices) {
    rows(fmt::format(R"("isused": 1, "building_pos": 14, "building_type": 14, "building_level": 24, "finish_left_ts": {})", seconds).c_str());
    EXPECT_EQ(BuildingTeam::getQuickBuildGold(kWall), price) << seconds;
  }
  rows(R"("isused": 1, "do_free": 1, "building_pos": 14, "building_type": 14, "building_level": 24, "finish_left_ts": 500)");
  EXPECT_EQ(BuildingTeam::getQuickBuildGold(kWall), 0);
  answer("BuildingLvUpNowFree", refuse("..."));
  BuildingTeam::quickBuild(kWall);
  pass(0.5);
  EXPECT_EQ(sent("BuildingLvUpNowFree"), Json::array({kWall}));
  EXPECT_TRUE(says("无法免费加速"));
  EXPECT_GT(BuildingTeam::getLeftTime(kWall), 1000);       // what the server says
}

TEST_F(Queues, TellWhatAPlaceWaitsFor) {
  enter();
  const std::optional<Job> wall = jobAt(kWall), soldiers = jobAt(BuildingType::BARRACKS_FOOT);
  ASSERT_TRUE(wall && soldiers);
  EXPECT_EQ(wall->work, BuildingState::UNDER_BUILT);
  EXPECT_EQ(wall->end - getSvcTime(), BuildingTeam::getLeftTime(kWall));
  EXPECT_EQ(wall->price, 180);
  EXPECT_EQ(soldiers->work, BuildingState::PRODUCING);
  EXPECT_EQ(soldiers->total, 1800);
  EXPECT_FALSE(jobAt(kPalace));
}

TEST_F(Queues, StandBesideTheCity) {
  enter();
  const auto read = [](int team) { return BuildingTeam::listUI(team)["lbl_time"].text(); };
  rows(R"("isused": 1, "building_pos": 103, "building_type": 1, "building_level": 5, "finish_left_ts": 7)");
  EXPECT_EQ(read(1), "3号民居");
  EXPECT_EQ(read(2), "未解锁");
  pass(4.5);
  EXPECT_EQ(read(1), "00:00:03");
  rows(R"("isused": 0)", R"("isused": 0, "team_endts": 1700090000)");
  EXPECT_EQ(read(1) + read(2), "空闲空闲");
  tap("img_list");                                         // of the second
  pass(0.3);
  EXPECT_TRUE(part("infoTip"));
  pass(2);
  EXPECT_FALSE(part("infoTip"));
  GameUI::switchUI("MapModNext");
  EXPECT_FALSE(part("BuildingTeam"));
}

TEST_F(Queues, LeadToWhatIsWorthUpgrading) {
  enter();
  changing(InfoType::BUILDING_LV_UP) = Json::array({BuildingType::LIBRARY, BuildingType::WAREHOUSE, BuildingType::TAVERN, BuildingType::WASH});
  BuildingManager::hideBuildingPos(BuildingType::WASH);    // until a task opens it
  std::string visits;
  for (int visit = 0; visit < 3; ++visit) {
    takeLog();
    BuildingTeam::gotoRandomBuilding_public();
    pass(1);
    if (part("btn_in")) tap("btn_in");
    visits += opened();
  }
  EXPECT_EQ(visits, "Storage HeroStore ");                 // the library is at work
  EXPECT_TRUE(part("ResourceFieldMenu"));                  // after the buildings the fields
}

TEST_F(Queues, TheSecondIsRented) {
  enter();
  answer("getBuildingTeamFreeInfo", Json::parse(R"([1, {"free_num": 1}])"));
  rows(R"("isused": 0)");
  LocalCache::setDirty(Cache::FREE_UNLOCK_BUILDING_TEAM);
  tap("img_list");                                         // of the second, which is locked
  pass(0.5);
  EXPECT_EQ(text("desc_1"), "免费试用1天");
  answer("addBuildingTeam", refuse("试用次数已用完"));
  tap("btn1");
  pass(0.3);
  EXPECT_EQ(sent("addBuildingTeam"), Json::array({3}));    // without a question
  EXPECT_EQ(BuildingTeam::listState(2), BuildingTeam::State::Lock);
}

TEST_F(Queues, TheSecondIsRentedForGold) {
  enter();
  const int64_t gold = getItemNum(GOLD), end = BuildingTeam::list(2)["team_endts"].whole();
  Reply heard;
  showDialog("BuildingTeamAdd", [&](const Json& reply) { heard = reply; });
  tap("btn2");
  EXPECT_EQ(times("addBuildingTeam"), 0);
  pass(0.2);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 1000);
  EXPECT_EQ(BuildingTeam::list(2)["team_endts"].whole(), end + 7 * 86400);
  EXPECT_EQ(heard.el(2).whole(), 1000);
}

class Productions : public Queues {
 protected:
  void enter() {
    Queues::enter();
    ProduceTeam::take(Json::array());
    for (const Event event : {PRODUCE_UPDATE, PRODUCE_FINISH, PRODUCE_FINAL_END})
      session().on(event, [this, event](const Json& row) { heard += fmt::format("{} {} ", event.name.substr(8), row["type"].text()); });
  }
  static void make(const char* rows) { ProduceTeam::take(Json::parse(rows)); }
};

TEST_F(Productions, RestAtTheirEndUntilTheServerHasConfirmedIt) {
  enter();
  answer("getRunningBuilding", Json());                    // never
  const int before = times("getRunningBuilding");
  make(R"([{"type": "tech_1", "leftTime": 1.5, "get": 0}])");
  pass(2);
  EXPECT_EQ(times("getRunningBuilding"), before);
  pass(3);
  EXPECT_EQ(times("getRunningBuilding"), before + 1);
  EXPECT_EQ(ProduceTeam::getLeftTime("tech_1"), 0);
  EXPECT_TRUE(ProduceTeam::isProducingExist("tech_1"));
}

TEST_F(Productions, RecruitAndCollect) {
  Queues::enter();
  constexpr int kRiders = BuildingType::BARRACKS_CAVALRY, kMinutes = 10;
  const int64_t food = getItemNum(ResType::FOOD), before = SoldierOperate::getSoldierNum(SoldierType::RIDER);
  int64_t left = 0;
  ProduceTeam::produceSoldier(session(), "camp_3", kRiders, SoldierType::RIDER, kMinutes,
                              [&](const Json& working, const Json&) { left = working.el(1)["left_ts"].whole(); });
  pass(0.3);
  EXPECT_EQ(left, kMinutes * 60);
  EXPECT_LT(getItemNum(ResType::FOOD), food);
  EXPECT_EQ(jobAt(kRiders)->total, kMinutes * 60);
  Time::advance(kMinutes * 60);
  ProduceTeam::call_refreshWithServer(session());
  pass(0.3);
  EXPECT_FALSE(ProduceTeam::isProducingExist("camp_3"));
  ProduceTeam::getSoldiers(kRiders);
  pass(0.5);
  EXPECT_FALSE(ProduceTeam::isProducing("camp_3"));
  EXPECT_GT(SoldierOperate::getSoldierNum(SoldierType::RIDER), before);
}

TEST_F(Productions, ResearchForGold) {
  Queues::enter();
  const int64_t gold = getItemNum(GOLD), price = ProduceTeam::getquickProduceGold("tech_1"), known = kept(InfoType::TECH).size();
  ProduceTeam::quickProduce("tech_1");
  pass(0.2);
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - price);
  EXPECT_FALSE(ProduceTeam::isProducingExist("tech_1"));
  ProduceTeam::quickProduce("tech_1");                     // nothing is left to speed up
  ProduceTeam::getTech(TECH_TYPE::NORMAL_TECH);
  pass(0.3);
  EXPECT_EQ(kept(InfoType::TECH).size(), known + 1);
  std::string started;
  session().on(PRODUCE_START, [&](const Json& row) { started = row["techInfo"]["tid"].text(); });
  const int64_t silver = getItemNum(ResType::COIN);
  ProduceTeam::produceTech(1905);
  pass(0.3);
  EXPECT_EQ(started, "1905");
  EXPECT_LT(getItemNum(ResType::COIN), silver);
  EXPECT_EQ(times("goFinishTechNow"), 1);
}

TEST_F(Productions, OfTheSmithyAndTheWorkshopAreCollected) {
  enter();
  answer("getRunningBuilding", ok(Json::array()));
  make(R"([{"type": "equip", "get": 1}, {"type": "people", "get": 1, "pos": 2}])");
  take();
  const int64_t pieces = kept(InfoType::BAG).size();
  answer("gainCombEquip",
         ok(Json::map({{"count", Json::map({{"ue_id", 987654}, {"e_id", ConfigData::rows("equip").el(1)["e_id"]}, {"e_qua", 3}})}})));
  ProduceTeam::getCombEquip("equip");
  pass(0.3);
  EXPECT_EQ(kept(InfoType::BAG).size(), pieces + 1);
  EXPECT_EQ(take(), "final_end equip final_end people ");
  make(R"([{"type": "people", "get": 1, "pos": 2}])");
  const int64_t silver = getItemNum(ResType::COIN);
  answer("gainProOutPut", ok("1|500"));
  ProduceTeam::gainMaterial(2);
  pass(0.3);
  EXPECT_EQ(getItemNum(ResType::COIN), silver + 500);
  EXPECT_TRUE(isShow("showGetManyItem"));
  ProduceTeam::produceEquip("equipRecast", Json::map({{"equip", Json::map({{"ue_id", 1}})}}));
  pass(0.2);
  EXPECT_EQ(times("recastEquip"), 0);                      // without material
}

TEST_F(Productions, AreShortenedByATalent) {
  Queues::enter();
  std::string jumps;
  session().on(PRODUCE_UPDATE, [&](const Json& row) { jumps += row["is_jump"].flag() ? row["type"].text() : ""; });
  answer("talentFreeTechRearch", ok(600, 300));
  ProduceTeam::quickProduce("tech_1", ProduceTeam::SpeedUp::Talent);
  pass(0.3);
  EXPECT_EQ(sent("talentFreeTechRearch"), Json::array({207}));
  EXPECT_EQ(jumps, "tech_1");
  EXPECT_TRUE(says("加速成功，研究时间减少10分钟"));
}

TEST_F(Productions, TellWhatHasChanged) {
  enter();
  make(R"([{"type": "camp_1", "get": 1}, {"type": "weapon"}, {"type": "tech_1", "leftTime": 50}])");
  EXPECT_EQ(take(), "finish camp_1 ");
  EXPECT_EQ(takeErrors().size(), 1u);                      // no building makes weapons; what does is still told
  make(R"([{"type": "camp_1", "leftTime": 90}])");
  EXPECT_EQ(take(), "final_end camp_1 final_end tech_1 ");
  pass(0.1);
  EXPECT_EQ(take(), "update camp_1 ");                     // at once, as it has begun again
  ProduceTeam::update("camp_1", 30);
  EXPECT_EQ(ProduceTeam::getLeftTime("camp_1"), 29);
  take();
  ProduceTeam::update("camp_1", 0);
  EXPECT_EQ(take(), "finish camp_1 ");
}

TEST_F(Productions, CostLessInTheSmithy) {
  enter();
  make(R"([{"type": "equipRecast", "get": 1}, {"type": "equip", "leftTime": 61}, {"type": "camp_2", "leftTime": 61}])");
  EXPECT_EQ(ProduceTeam::getquickProduceGold("equip"), 2);
  EXPECT_EQ(ProduceTeam::getquickProduceGold("camp_2"), 4);
}

}  // namespace
