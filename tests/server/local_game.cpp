// The sample players: what a session asks is described for all, and agrees with the configuration.
#include "game/buildings/recruiting.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/connect_manager.h"
#include "game/net/frame.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "tests/stage.h"

namespace {

struct LocalGameTest : Stage {
  Reply reply(const Request& request) {
    Reply reply;
    const auto keep = [&reply](const Reply& came) { reply = came; };
    ask(session(), Request(request).refused(keep), keep);
    pass(0.1);
    return reply;
  }
};

// Another client, as short as can be.
struct Device {
  std::unique_ptr<Socket> line{};
  std::function<void(int opcode, const Json&)> heard{};
  void connect(const std::string& address) {
    const size_t colon = address.find(':');
    const auto take = [this](std::string bytes) {
      ByteArray2 frame(std::move(bytes));
      frame.readInt();
      const int opcode = frame.readInt();
      heard(opcode, Json::parse(frame.readStringUInt()));
    };
    line = std::make_unique<Socket>(address.substr(0, colon), address.substr(colon + 1), SocketCalls{.received = take});
  }
  void login(const Json& values) const { line->send(createDataBuf(1, ProtocolSend::LOGIN, values)); }
  // As "rich", to the end. What it hears from then on are the news.
  void enter(const std::string& address, const Fn& play) {
    heard = [this](int opcode, const Json& reply) { opcode == ProtocolReceive::LOGIN ? void(account = reply.el(2)) : void(news += reply.write()); };
    connect(address);
    play();
    login(Json::array({R"(["local", "rich"])"}));
    play();
    const Json role = account.el(1)["centerUser"].el(1);
    const Json parameters = Json::array({"local", "rich", 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, account.el(1)["sincode"], role["uid"]});
    connect(role["address"].el(1)["address"].text());
    play();
    login(Json::array({"loginAccount", parameters.write()}));
    play();
  }
  Json account{};
  std::string news{};
};

}  // namespace

// clang-format off
TEST_F(LocalGameTest, AnswersASession) {
  const char* const commands[] = {
    "getUserLoadingInfo", "getPlayerInfo", "getUserTili", "getUserResource", "getBuildingInfo", "getAllResBuildingInfo", "getAllCanLvUpBuildings",
    "getBuildingTeamInfo", "getRunningBuilding", "getAllSoldiers", "getMailsInfoInit2", "getShareMailCountInfo", "getAllTaskInfo", "getStateBuildInfo",
    "getStateRankInfo", "getStateBuff", "getStateTaskInfo", "getStateElectionStep", "getSvcBuffInfo", "getUserBuffInfo", "getTechFinishedInfo",
    "getServerInfoOpen", "getAllActivity", "getUserConstFuncInfo", "getUserPhotoEx", "getMapStep", "getGuide2Step", "getMilitaryOpenInfo",
    "getMissionSwapHeroes", "getHeroWallDefendInfo", "getMilitaryGroundInfo", "getPersonalArenaUserInfo", "getAllHeroEquipInfo", "getUserEquip",
    "getItemsInfo", "getUserSeasonTalisman", "getAllHeroSeasonTalismanpInfo", "getExtItemsInfo", "getAllMilitaryBooksInfo", "getAllHeroStar",
    "getWeaponInfo", "getAllWildDropInfo", "getDigScore", "getUserStateDinner", "getFemaleHeroInfos", "getAllHeroSons", "getAllHeroSkin",
    "checkChatTranslateSupport", "getStateIndependentInfo", "getEmployHeroMaxNum", "getBaseRewardCfg", "getHeroVisitInfo", "getAllMarketInfo",
    "getTreasureBowlInfo", "getWallbuildingInfo", "getHeroWashInfo", "getRobBackRewardInfo", "getLoginReadyInfo", "getActivityForce"};
// clang-format on
  for (const char* account : {"rich", "beginner", "newcomer", "season"}) {
    logIn(account);
    takeLog();
    for (const char* command : commands) EXPECT_EQ(reply(Request(command)).el(1), Json(1)) << account << " " << command;
    for (const int duty : {0, 1, 11, 21}) EXPECT_EQ(reply(Request("getHeros", duty)).el(1), Json(1));
    EXPECT_EQ(reply(Request("getBagInfo", 2)).el(1), Json(1));
    for (const std::string& line : takeLog()) {            // neither an unknown command nor a missing row of the configuration
      const bool isPush = line.starts_with("on push") || line.find("none listener") != line.npos;
      EXPECT_TRUE(line.starts_with("onMessageReceived") || isPush) << account << ": " << line;
    }
  }
  EXPECT_EQ(reply(Request("nobodyKnowsThis", 5)), Json::parse("[1, []]"));
  EXPECT_EQ(takeLog().front(), "nobody has described nobodyKnowsThis[5] yet");
  server.answer("breaks", [](server::Player&, const Json&) -> Json { throw std::runtime_error("on the way"); });
  EXPECT_EQ(reply(Request("breaks")).el(1), Json(0));      // nobody waits for ever
  EXPECT_EQ(takeErrors(), std::vector<std::string>{"local game: on the way"});
}

TEST_F(LocalGameTest, LetsEveryAccountIn) {
  const struct {
    const char *account, *places;
    int roles;
    bool isNew;
  } cases[] = {{"rich", "123", 1, false}, {"roles", "123", 2, false}, {"somebody", "12 3", 1, true}};
  for (const auto& each : cases) {
    ConnectManager::disconnect("", true);
    ConnectManager::connect(session(), server.address(), [] {}, {});
    pass(0.2);
    const Json account = reply(Request::login("", Json::array({"local", each.account}))).el(2).el(1), role = account["centerUser"].el(1);
    std::string places;
    const Json branches = role["address"];
    for (const Json& branch : branches) places += (places.empty() ? "" : " ") + branch["ustates"].text();
    EXPECT_EQ(places, each.places);
    ConnectManager::disconnect("", true);
    ConnectManager::connect(session(), branches.el(1)["address"].text(), [] {}, {});
    pass(0.2);
    Json parameters = Json::array({"local", each.account, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, account["sincode"], role["uid"]});
    const Reply entry = reply(Request::login("loginAccount", parameters));
    EXPECT_EQ(entry.el(2).el(2), role["uid"]);
    EXPECT_EQ(entry.el(2).el(4).flag(), each.isNew);
    EXPECT_EQ(entry.el(4).size(), each.roles);
  }
  logIn("somebody");
  EXPECT_EQ(reply(Request("createUinfo", "", 1, 3)), Json::parse("[1, 0, 3]"));
  EXPECT_EQ(reply(Request("createUinfo", "", 1, 2)).el(1), Json(0)) << "he has chosen";
  EXPECT_EQ(reply(Request("changeUstate", 2)).el(1), Json(0));
  const Json record = reply(Request("getPlayerInfo")).el(2);
  EXPECT_EQ(std::pair(record["ustate"], record["ulevel"]), std::pair(Json(3), Json(1)));
}

TEST_F(LocalGameTest, GivesANewPlayerLandAsHisPalaceRises) {
  logIn("newcomer");
  const auto places = [this] {
    std::string all;
    for (const char* command : {"getBuildingInfo", "getAllResBuildingInfo"})
      for (const Json& row : reply(Request(command)).el(2)) all += row["building_pos"].text() + " ";
    return all;
  };
  EXPECT_EQ(places(), "10 29 21 101 201 ");                // these two have a story
  EXPECT_EQ(reply(Request("doBuildingLvUp", 10, 0)).el(1), Json(1));
  pass(100);
  EXPECT_EQ(places(), "10 29 13 21 101 201 102 103 104 202 203 204 301 302 303 304 ");
  EXPECT_EQ(reply(Request("doBuildingLvUp", 102, 0)).el(1), Json(1));
}

TEST_F(LocalGameTest, ChargesAndTakesWhatScreensReckon) {
  enterCity();
  constexpr int kStore = BuildingType::WAREHOUSE;
  const Json plan = ConfigData::row("lv_building", kStore, Uinfo::getBuildingLvByType(kStore) + 1);
  const double now = static_cast<double>(getSvcTime());
  const Reply built = reply(Request("doBuildingLvUp", kStore, 0));
  EXPECT_EQ(built.el(2), Json::map({{"1", plan["need_coin"]}, {"2", plan["need_wood"]}}));
  EXPECT_NEAR(rows::find(built.el(3), "building_pos", kStore)["end_ts"].real() - now, plan["need_time"].real() * (1 - Uinfo::getReducePerBuild()), 2);

  constexpr int kRiders = BuildingType::BARRACKS_CAVALRY, kMinutes = 10;
  const Recruiting rules = recruitingAt(kRiders, SoldierType::RIDER, reply(Request("getSoldiers2", kRiders)).el(2).el(1), 0);
  const Reply hired = reply(Request("doSoldierBuy", SoldierType::RIDER, kMinutes, kRiders));
  EXPECT_EQ(hired.el(7).el(1)["soldier_count"], Json(rules.soldiers(kMinutes)));
}

TEST_F(LocalGameTest, TheNewerOfTwoDevicesStays) {
  Device other;
  other.enter(server.address(), [this] { pass(0.1); });
  pass(0.1);
  EXPECT_TRUE(says("您的账号已在另一处登录"));
  pass(2);
  EXPECT_FALSE(GameSocket::hasConnected());
  EXPECT_EQ(other.account.el(2), Json(1001));
  EXPECT_EQ(other.news, "");
}

TEST_F(LocalGameTest, TellsWhoPlaysThatNothingCanBeKept) {
  folder.put("own/players.json/in the way", "");
  server::LocalGame game("here", 0, "players.json");
  Device device;
  device.enter(game.address(), [&] { pass(0.1), game.update(), pass(0.1); });
  EXPECT_NE(device.news.find("磁盘可能已满"), std::string::npos);
}

TEST_F(LocalGameTest, AnswersWhenTheDiskHasIt) {
  server::LocalGame game("here", 0, "players.json");
  Device device;
  std::string kept;
  device.heard = [&](int, const Json&) { kept = folder.get("own/players.json"); };
  device.connect(game.address());
  const auto play = [&] { pass(0.1), game.update(), pass(0.1); };
  play();
  device.login(Json::array({R"(["local", "berta", "geheim"])"}));
  play();
  EXPECT_NE(kept.find("berta"), std::string::npos);
}
