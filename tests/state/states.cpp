// The player's state: how states look, the battle season, elections and tasks of the state.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/resources.h"
#include "game/player/session_loading.h"
#include "game/player/towns.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "tests/stage.h"

namespace {

using namespace BattleSeasonOperate;

void setNow(int64_t now) { setServerTimeOffset(now - deviceTime()); }

class StatesTest : public Stage {
 protected:
  StatesTest() {
    changing(InfoType::PLAYER) = Json::parse(R"({"ulevel": 60, "ustate": 2, "uoffice_lv": 1, "uface": 5})");
    for (const Event event : {EventName::STATE_RED_POINT, EventName::CHECK_ENTRY_RED_POINT, EventName::ON_STATE_TASK_UPDATED})
      session().on(event, [this, event](const Json& detail) { heard.push_back({event, detail}); });
  }
  void startSeason(const char* castleAward = "1,0,0,0") {  // from 10 to 20, they count from 15 on
    ConfigData::take(Json::parse(R"({"cfg_new_inner_castle_score": [{"cid": 7, "cityScore": 100, "score": 10, "reward": "1|5"},
      {"cid": 8, "cityScore": 200, "score": 20, "reward": "1|5"}, {"cid": 9, "cityScore": 120, "score": 30, "reward": "1|5"}]})"));
    answer("getNewInnerSeason", Json::parse(R"([1, {"season": {"start_ts": 10, "end_ts": "20", "harvest_ts": 15, "season": 2}}])"));
    answer("getNewInnerCastleScoreInfo", Json::array({1, Json::map({{"castleScore", 150}, {"totalScore", 42}, {"castleAward", castleAward}})}));
    setImperialCityType(2);
    requestSeasonConfig(session());
    pass(0.2);
    setNow(12);
  }
  Json lastOf(Event event) const {
    for (auto it = heard.rbegin(); it != heard.rend(); ++it)
      if (it->event == event) return it->detail;
    return "never";
  }
  struct Heard {
    Event event;
    Json detail;
  };
  std::vector<Heard> heard;
};

TEST_F(StatesTest, ChooseTheirNamesInTheImperialCity) {
  const auto names = [] { return stateLook(1).name + " " + stateLook(1).shortName + " " + stateLook(2).name + " " + stateLook(7).name; };
  EXPECT_EQ(names(), "魏国 魏 蜀国 群雄");
  setImperialCityType(2, Json::parse(R"([{"state": 1, "independent_name": "永安"},
    {"state": 2, "independent_name": "{\"langArgs\":[],\"langKey\":\"长乐\"}"}])"));
  EXPECT_EQ(names(), "永安 蓝 长乐 群雄");
  updateStateName(1, "新朝");
  updateStateName(9, "谁");
  setImperialCityType(2);                                  // without names they stay
  EXPECT_EQ(names(), "新朝 蓝 长乐 群雄");
  EXPECT_STREQ(stateLook(3).button, "ui_hp/button/btn_0593.png");
  setImperialCityTypeByStatus(10001);
  EXPECT_EQ(names(), "魏国 魏 蜀国 群雄");
  EXPECT_STREQ(stateLook(3).button, "ui_hp/icon/icon_066.png");
}

TEST_F(StatesTest, FightAndThenCount) {
  EXPECT_FALSE(currentSeason().on);
  startSeason();
  const struct {
    int64_t now;
    bool on, inBattle, inBalance;
  } kCases[] = {{10, false, false, false}, {11, true, true, false}, {15, true, false, false}, {16, true, false, true}, {20, false, false, false}};
  for (const auto& row : kCases) {
    setNow(row.now);
    const Season season = currentSeason();
    EXPECT_EQ(std::tuple(season.on, season.inBattle, season.inBalance), std::tuple(row.on, row.inBattle, row.inBalance)) << row.now;
  }
  setNow(12);
  setImperialCityType({});
  EXPECT_FALSE(currentSeason().on);
}

TEST_F(StatesTest, EnterWithTheSeasonAndWhatItsWeekHasEarned) {
  logIn("season");
  enterCity();
  EXPECT_TRUE(currentSeason().on);
  EXPECT_GT(getWeekTotalScore(), 0);
  EXPECT_EQ(times("getNewInnerMyScore"), 1);
}

TEST_F(StatesTest, PointToHonourUntilTheLastPackIsTaken) {
  Json rank = Json::parse(R"([1, 0, 300, 120, 10, 0, 1, 1, 0, 0, 0, [{"build": 100, "group": 50, "city": 5}, {"build": 900}, {"build": 900}]])");
  StateInfo::initStateRankInfo(rank);
  EXPECT_TRUE(StateInfo::showHonourRedPoint());
  heard.clear();
  rank.set("6", 1);
  StateInfo::initStateRankInfo(rank);
  EXPECT_FALSE(StateInfo::showHonourRedPoint());
  EXPECT_EQ(heard.size(), 1u);
}

TEST_F(StatesTest, ClaimWhatTheirTownsEarn) {
  startSeason();
  std::string order;
  for (const Tier& tier : getCptRewardList()) order += fmt::format("{}:{} ", tier.id, static_cast<int>(tier.claim));
  EXPECT_EQ(order, "3:1 2:0 1:2 ");
  EXPECT_TRUE(hasCptRewardToClaim());

  const struct {
    int64_t towns;
    int next;
    int64_t need, score, nextScore;
  } kCases[] = {{50, 1, 100, 0, 10}, {150, 2, 200, 10, 20}, {200, 0, 120, 30, 30}};
  for (const auto& row : kCases) {
    setCptAndTotalScore(Json::map({{"castleScore", row.towns}, {"castleAward", "1,0,0"}}));
    const Progress progress = getCptProgress();
    EXPECT_EQ(std::tuple(progress.next, progress.need, progress.score, progress.nextScore), std::tuple(row.next, row.need, row.score, row.nextScore));
  }

  answer("getCastleScoreReward", Json::parse(R"([1, [{"itemid": 1, "count": 5}]])"));
  int done = 0;
  for (const int step : {1, 3, 3}) {
    claimCptReward(session(), step, [&] { ++done; });
    pass(0.2);
  }
  EXPECT_EQ(done, 1);
  EXPECT_EQ(sent("getCastleScoreReward"), Json::array({9}));
  EXPECT_EQ(getItemNum(SILVER), 5);
}

TEST_F(StatesTest, HearOfTheSeasonOnceBothAnswersAreIn) {
  std::string told;
  const auto request = [&] {
    requestSeasonConfig(session(), [&](bool ok) { told += ok ? "yes " : "no "; });
    pass(0.2);
  };
  request();                                               // not in the old city
  startSeason();
  request();
  answer("getNewInnerSeason", Json::array({0, "赛季未开"}));
  request();
  EXPECT_EQ(told, "yes no ");
  EXPECT_TRUE(says("赛季未开"));
}

TEST_F(StatesTest, ExchangeJadeAndMaps) {
  startSeason();
  answer("getExchangeJadeInfo", Json::parse(R"([1, {"info": [{"sid": 4, "count": 2}], "count": 14}])"));
  answer("exchangeJade", Json::parse(R"([1, [{"itemid": 1, "count": 50}], [{"itemid": 2, "count": 3}]])"));
  answer("exchangeMap", Json::parse(R"([1, [{"itemid": 1, "count": 7}], [{"itemid": 78, "count": 3}]])"));
  PropertyInfo::setResInfoByType(WOOD, 10);
  int64_t gained = 0;
  const auto add = [&](const Item& item) { gained += item.count; };
  requestExchangeConfig(session(), [&] {
    requestExchangeJade(session(), 4, add);
    requestExchangePaper(session(), 1, add);
  });
  pass(0.5);
  EXPECT_EQ(gained, 57);
  EXPECT_EQ(getExchangeTime(4), 3);
  EXPECT_EQ(getPaperNum(), 11);
  EXPECT_EQ(getItemNum(SILVER), 57);
  EXPECT_EQ(getItemNum(WOOD), 7);
  EXPECT_EQ(getItemNum(78), 0);
}

TEST_F(StatesTest, PointToANewSeasonOnce) {
  startSeason();
  EXPECT_TRUE(isEntryRedSpotShow());
  heard.clear();
  markRedSpot();
  EXPECT_FALSE(isEntryRedSpotShow());
  EXPECT_EQ(lastOf(EventName::CHECK_ENTRY_RED_POINT), Json());
}

TEST_F(StatesTest, OpenTheirHubByLevels) {
  changing(InfoType::STATE) = Json::parse(R"([1, {"lv": 2}])");
  changing(InfoType::PLAYER).set("ulevel", 44);
  const struct {
    StateBtnType::Id button;
    int stateLevel, playerLevel;
  } kCases[] = {{StateBtnType::WAR, 0, 0}, {StateBtnType::HERO, 3, 0}, {StateBtnType::TASK, 0, 45}, {StateBtnType::BUILD, 0, 0}};
  for (const auto& row : kCases) {
    const StateOpening opening = StateInfo::checkOpen(row.button);
    EXPECT_EQ(std::pair(opening.stateLevel, opening.playerLevel), std::pair(row.stateLevel, row.playerLevel)) << row.button;
  }
  StateInfo::requestTaskInfo();
  pass(0.2);
  EXPECT_EQ(times("getStateTaskInfo"), 0);
}

TEST_F(StatesTest, BuildUntilTheHighestLevelIsFull) {
  const auto isRed = [](const char* reply) {
    changing(InfoType::STATE) = Json::parse(reply);
    return StateInfo::hasBuildStateRedPoint();
  };
  ConfigData::init();
  const std::string full = std::to_string(ConfigData::getFullExpOfState(9));
  EXPECT_GT(ConfigData::getFullExpOfState(9), ConfigData::getFullExpOfState(8));
  EXPECT_TRUE(isRed(R"([1, {"lv": 3, "exp": 5}, 0])"));
  EXPECT_FALSE(isRed(R"([1, {"lv": 3, "exp": 5}, 1])"));
  EXPECT_TRUE(isRed(R"([1, {"lv": 9, "exp": 5}, 0])"));
  EXPECT_FALSE(isRed((R"([1, {"lv": 9, "exp": )" + full + "}, 0]").c_str()));
}

TEST_F(StatesTest, ElectTheirOfficersAndTheirEmperor) {
  const struct {
    const char* elections;
    bool officers, vote, finished, independent;
  } kCases[] = {{R"([{"scid": 1, "step": 2}, {"scid": 12, "step": 12, "next_step_ts": 99}, {"scid": 11, "step": 13}])", true, true, false, false},
                {R"([{"scid": "1", "step": 3}, {"scid": 12, "step": 13}])", false, false, true, false},
                {R"([{"scid": 12, "step": 15}])", false, false, false, false},
                {R"([{"scid": 12, "step": 16}])", false, false, false, true}};
  for (const auto& row : kCases) {
    StateInfo::dealVoteInfo(Json::parse(row.elections), {.withOfficerVoting = true});
    const std::tuple imperial(StateInfo::isInNewImperialVote(), StateInfo::hasNewImperialVoteFinish(), StateInfo::isRevoteIndependent());
    EXPECT_EQ(StateInfo::isOfficerVoteRedPointShow(), row.officers) << row.elections;
    EXPECT_EQ(imperial, std::tuple(row.vote, row.finished, row.independent)) << row.elections;
  }
}

TEST_F(StatesTest, ShowTheirTasksByTurns) {
  ConfigData::take(Json::parse(R"({"cfg_state_task": [{"id": 1, "name": "一", "count": 5, "resource": "1|1;1|2", "min_lv": 3, "value": 1},
    {"id": 2, "name": "二", "count": 5, "resource": "1|1;1|2", "min_lv": 1, "value": 1},
    {"id": 3, "name": "三", "count": 5, "resource": "1|1", "min_lv": 1, "value": 1}]})"));
  const char* const tasks = R"([{"taskid": 1, "type": 1, "is_score": 1}, {"taskid": 2, "type": 2}, {"taskid": 3, "type": 10001, "is_score": 1}])";
  const auto load = [&](const char* progress) {
    answer("getStateTaskInfo", Json::array({1, Json::parse(tasks), Json::parse(progress), Json::parse(R"({"0": 500})"), 0}));
    StateInfo::requestTaskInfo();
    pass(0.2);
  };
  changing(InfoType::STATE) = Json::parse(R"([1, {"lv": 4}])");
  load("[]");
  std::string shown = lastOf(EventName::ON_STATE_TASK_UPDATED).text();
  for (int turn = 0; turn < 3; ++turn) {
    pass(10);
    shown += lastOf(EventName::ON_STATE_TASK_UPDATED).text();
  }
  EXPECT_EQ(shown, "1231");
  EXPECT_EQ(getRewardStrByArr(StateInfo::getTask(1)->reward), "银币*2");               // no score is left
  EXPECT_EQ(StateInfo::getTask(2)->reward.front().count, 2);                           // the last one goes on
  EXPECT_EQ(StateInfo::getTask(3)->reward.back().id, 76);

  load(R"([{"taskid": 2, "count": 5}])");
  EXPECT_EQ(lastOf(EventName::ON_STATE_TASK_UPDATED), Json(2));
  EXPECT_TRUE(lastOf(EventName::STATE_RED_POINT)["hasRed"].flag());
  EXPECT_EQ(plain(StateInfo::getStateBaseTaskInfo().front().line({})), "二(5/5)");

  answer("getStateTaskReward", Json::array({1, "1|30"}));
  StateInfo::requestClaimTask(session(), 2);
  pass(0.2);
  EXPECT_EQ(getItemNum(SILVER), 30);
  EXPECT_EQ(StateInfo::getTask(2)->claim, Claim::Taken);

  load(R"([{"taskid": 1, "get_reward": 1}, {"taskid": 2, "get_reward": 1}, {"taskid": 3, "get_reward": 1}])");
  EXPECT_EQ(lastOf(EventName::ON_STATE_TASK_UPDATED), Json());
  heard.clear();
  pass(25);
  EXPECT_TRUE(heard.empty());
}

TEST_F(StatesTest, AreKeptCurrentByPushes) {
  UinfoInterface::initEvents();
  setImperialCityType(2);
  push(541, R"({"state": 1, "state_name": "新朝"})");
  push(541, "broken");
  EXPECT_EQ(stateLook(1).name, "新朝");
  push(46, 1);
  EXPECT_TRUE(lastOf(EventName::STATE_RED_POINT)["hasRed"].flag());
  push(511, R"({"info": [{"scid": 1, "step": 0}, {"scid": 12, "step": 12}]})");
  EXPECT_TRUE(StateInfo::isInNewImperialVote());
  EXPECT_TRUE(StateInfo::isOfficerVoteRedPointShow());
}

TEST_F(StatesTest, LendTheHousesOfTheirFamousTowns) {
  int64_t owner = 2;
  answer("getCastleInfo", [&](const Json& asked) {
    return Json::array({1, Json::map({{"castle_id", asked.el(1)}, {"new_inner_castle", Json::map({{"state_owner", owner}})}})});
  });
  const auto townAt = [&](int64_t castle) {
    Uinfo::updatePlayerCpt(castle);
    pass(0.2);
    return Uinfo::getMyPlayerCptBelong()["castle_id"].whole();
  };
  push(521, "1250270,5,0");                                // nobody has asked for it yet
  EXPECT_FALSE(Uinfo::getMyPlayerCptBelong());
  EXPECT_EQ(townAt(1255262), 1250270);
  EXPECT_EQ(townAt(1260260), 0);                           // between two of them
  EXPECT_EQ(townAt(1219219), 1210210);
  EXPECT_EQ(townAt(1100100), 0);
  owner = 3;
  EXPECT_EQ(townAt(1255262), 0);
}

}  // namespace
