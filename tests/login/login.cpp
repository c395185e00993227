// From the login view into a session, against the local game and its web back-end.
#include "engine/data/store.h"
#include "engine/host/window.h"
#include "game/core/game_state.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/login/game_login.h"
#include "game/login/servers.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/shell/game_ui.h"
#include "tests/login/login_stage.h"

namespace {

constexpr const char* kFailed = "服务器暂无响应,请稍后重新登录";

struct LoginTest : LoginStage {
  void tapUntil(const std::function<bool()>& done) {       // the report of a failure holds touches until it has arrived
    until([&] {
      if (!done()) tap("login_button");
      return done();
    });
  }
  void entered(int64_t uid) {
    until([] { return getGameState() == GameState::IN_GAME; });
    EXPECT_EQ(User::uid, uid);
    EXPECT_FALSE(isShow("LoginView"));
    EXPECT_EQ(times("updateDeviceInfo"), 1);
  }
};

TEST_F(LoginTest, AFirstLoginLeadsIntoTheGame) {
  for (const std::string& line : takeLog()) EXPECT_EQ(line.find("missing"), line.npos) << line;      // behind the form
  EXPECT_TRUE(says("请输入用户名和密码"));
  tap("btn_login");                                        // both are empty
  EXPECT_TRUE(isShow("LoginAccount"));
  enterAccount("rich");
  EXPECT_TRUE(says("平台登录成功"));
  EXPECT_TRUE(part("server_name").text().size() && !says("请选择服务器"));    // the newest, for who has none yet
  choose();
  tap("LoginServerList_item_zu");                          // the oldest servers: he plays on the first of them
  EXPECT_TRUE(says("LV."));
  tap("login_button");
  entered(1001);
  EXPECT_FALSE(store().get("server_id4").empty());
  EXPECT_EQ(store().get("login_password"), "");
  std::string page;
  machine().open = [&](const std::string& address) { return page = address, [] { return true; }; };
  Platform::openHelpAdviceUrl();
  EXPECT_NE(page.find("&uid=1001&uname=%E"), page.npos) << page;
  std::string copied;
  machine().open = [](const std::string&) {                // which takes a while to find out that there is no browser
    return [looks = 0]() mutable { return ++looks < 3 ? std::nullopt : std::optional(false); };
  };
  machine().setClipboard = [&](const std::string& text) { copied = text; };
  Platform::openHelpAdviceUrl();
  pass(1);
  EXPECT_EQ(copied, page);
  EXPECT_TRUE(says("网址已复制"));
  tap("btn1");

  doLogout();                                              // the account stays
  until([this] { return isShow("LoginView"); });
  pass(0.2);
  EXPECT_FALSE(isShow("LoginAccount"));
  choose();
  EXPECT_TRUE(says("LV."));                                // where he has just been
  tap("login_button");
  until([] { return getGameState() == GameState::IN_GAME; });
  for (const std::string& line : takeLog()) EXPECT_EQ(line.find(kPassword), line.npos) << line;
}

TEST_F(LoginTest, TheEscapeKeyClosesOneThingAtATime) {
  enterAccount("rich");
  tap("btn_ser_notice");
  until([this] { return static_cast<bool>(part("pnl_notice")); });
  EXPECT_TRUE(leaveTopDialog() && !part("pnl_notice"));
  EXPECT_FALSE(leaveTopDialog());                          // now he is asked whether to end the game
}

TEST_F(LoginTest, ANewPlayerMakesHisRoleOnTheServerOfHisState) {
  login("newcomer");
  until([this] { return isShow("NewAccount"); });
  const NodePtr map = part("area3").node();
  running.touches.press(1, map->toWorld({113, 160}));      // only the painted part counts
  running.touches.lift(1);
  pass(0.1);
  EXPECT_TRUE(part("img_color3") && !part("img_color1"));
  answer("createUinfo", Json::array({0, "名字已满"}));
  tap("btn1");
  until([this] { return says("名字已满"); });
  EXPECT_EQ(sent("createUinfo"), Json::array({"", 1, 3}));
  answer("createUinfo", Json::array({2, 1, 3}));           // only 0 is a refusal
  tap("btn1");
  entered(User::uid);
  EXPECT_TRUE(says("我国颜色为绿色"));
}

TEST_F(LoginTest, APlayerWithSeveralRolesChoosesOne) {
  login("roles");
  until([this] { return isShow("ChooseAccount"); });
  tap("ChooseAccount-Item");                               // the topmost is the last
  tap("btn_enter");
  entered(1004);
  EXPECT_EQ(sent("chooseAccount"), Json::array({1004}));
  const std::string key = User::uidkey;
  GameLogin::reLoginInGame();                              // the login names only his first role
  until([&] { return User::uidkey != key; });
  EXPECT_EQ(getGameState(), GameState::IN_GAME);
  EXPECT_EQ(times("chooseAccount"), 1);

  doLogout();
  until([this] { return isShow("LoginView"); });
  tap("btn_change_account");
  enterAccount("branches");                                // one on each branch server
  tap("login_button");
  until([this] { return isShow("ChooseAccount2"); });
  tap("ChooseAccount-Item");
  tap("btn_enter");
  until([] { return getGameState() == GameState::IN_GAME; });
  EXPECT_EQ(User::uid, 1006);
}

TEST_F(LoginTest, AfterAMergeThePlayerChoosesHisStateAnew) {
  answer("getChangeUstate", Json::array({0, "稍候"}));
  login("merged");
  until([this] { return says("稍候"); });
  answer("getChangeUstate", Json::array({1, Json::array({Json::map({{"state", 1}})})}));
  tap("area1"), pass(0.2);                                 // asks again
  EXPECT_FALSE(isShow("NewStateDetail"));
  tap("area1"), pass(0.2);
  tap("btn_choose");
  entered(1007);
  EXPECT_EQ(sent("changeUstate"), Json::array({1}));
}

TEST_F(LoginTest, WhateverGoesWrongTheNextTryWorks) {
  enterAccount("rich");
  choose();
  int asked = 0;
  const struct {
    const char* what;
    bool atBranch;
    Json reply;
  } replies[] = {{"refused", false, Json::array({0, "密码错误"})},
                 {"no role", false, Json::array({1, Json::array({Json::map(), "", 0})})},
                 {"nonsense", false, "?"},
                 {"an empty list", false, Json::array()},
                 {"sent in a circle", false, Json::array({1, Json::array({Json(), server.address(), 20})})},
                 {"sent nowhere", false, Json::array({1, Json::array({Json(), "", 20})})},
                 {"sent to nobody", false, Json::array({1, Json::array({Json(), "here:none", 20})})},
                 {"refused by the branch", true, Json::array({5, "满员"})}};
  const auto told = [](const Json& reply) {                // a server that answers says why
    const std::string why = reply.el(2).text();
    return why.empty() || reply.el(1).whole() == 1 ? kFailed : why;
  };
  for (const auto& each : replies) {
    SCOPED_TRACE(each.what);
    server.answerLogin([&, before = asked](const std::string& function, const Json&) -> std::optional<Json> {
      if (each.atBranch == function.empty()) return std::nullopt;
      return asked = before + 1, each.reply;
    });
    tapUntil([&, before = asked] { return asked > before; });
    until([&] { return says(told(each.reply)); });
    tap("btn1");
    EXPECT_FALSE(says(told(each.reply)));
  }
  server.answerLogin({});
  tapUntil([] { return getGameState() != GameState::LOGIN; });
  entered(1001);
  const std::string reports = takeReports();
  EXPECT_NE(reports.find("登录失败信息:密码错误"), reports.npos) << reports;
  EXPECT_EQ(reports.find(kPassword), reports.npos);
}

TEST_F(LoginTest, AnotherLanguageCountsFromTheNextStart) {
  LangManager::readLangMap();
  LangManager::setLang("zh_cn");
  doLogout();                                              // the next login view offers them all
  pass(0.1);
  until([this] { return isShow("LoginAccount"); });
  tap("btn_close"), tap("btn_choose_language"), tap("lang_item"), tap("btn_ok");
  EXPECT_TRUE(says("语言设置已保存"));
  tap("btn1"), tap("btn_change_account");
  std::set<std::string> spoken;
  server.answerLogin([&](const std::string&, const Json& parameters) -> std::optional<Json> {
    spoken.insert(parameters.el(6).text());
    return std::nullopt;
  });
  login("rich");
  entered(1001);
  EXPECT_EQ(spoken, std::set<std::string>{"zh_cn"});
  LangManager::setLang("");
}

TEST_F(LoginTest, FollowsToAnotherMainServerAndSurvivesItsEnd) {
  const auto other = std::make_shared<std::unique_ptr<server::LocalGame>>(std::make_unique<server::LocalGame>());
  running.onUpdate([other] {
    if (*other) (*other)->update();
  });
  enterAccount("rich");
  choose();
  server.answerLogin([&](const std::string&, const Json&) { return Json::array({1, Json::array({Json(), (*other)->address(), 20})}); });
  int asked = 0;
  (*other)->answerLogin([&](const std::string&, const Json&) { return ++asked, Json(); });   // and never an answer
  tap("login_button");
  until([&] { return asked == 1; });
  other->reset();
  until([this] { return says("和服务器连接已断开[<1>服务器主动断开连接:对方关闭了连接]"); });
  tap("btn1");
  pass(0.1);
  until([this] { return isShow("LoginView"); });
  server.answerLogin({});
  tapUntil([] { return getGameState() != GameState::LOGIN; });
  entered(1001);
}

TEST_F(LoginTest, TheLineIsRenewedUnderTheGame) {
  login("rich");
  entered(1001);
  const std::string key = User::uidkey;
  Widget(running.scene()).add([] {
    const NodePtr screen = make();
    screen->setName("city");
    return screen;
  }());
  GameLogin::reLoginInGame();
  until([&] { return User::uidkey != key; });
  EXPECT_TRUE(part("city") && getGameState() == GameState::IN_GAME);
  server.rest(getSvcTime() + 60);
  GameLogin::reLoginInGame();
  until([this] { return isShow("UpdateNotice"); });
  EXPECT_FALSE(says(kFailed));
  DialogManager.closeAllDialog();
  server.rest(0);
  server.answerLogin([](const std::string&, const Json&) { return Json::array({0, ""}); });
  GameLogin::reLoginInGame();
  until([this] { return says(kFailed); });
  tap("btn1");
  until([this] { return isShow("LoginView"); });
}

Json server(int index, int state, int seq, int number = 1, const char* sign = "S", const char* platform = "") {
  return Json::map({{"index", std::to_string(index)}, {"state", state}, {"seq", seq}, {"snum", number}, {"sign_name", sign}, {"platform", platform}});
}
std::string indices(const Json& servers) {
  std::string all;
  for (const Json& one : servers) all += one["index"].text() + " ";
  return all;
}

TEST(Servers, AreOfferedInTheirOrder) {
  const struct {
    const char* what;
    Json list;
    const char* recommended;
  } cases[] = {
      {"no new one", Json::array({server(1, 1, 1), server(2, 1, 9, 1, "S", "local"), server(3, 1, 5), server(4, 1, 3)}), "2 3 4 "},
      {"one new one", Json::array({server(1, 1, 1), server(2, 1, 9, 1, "S", "local"), server(3, 5, 0), server(4, 2, 3), server(5, 1, 8)}), "3 4 5 "},
      {"only new ones", Json::array({server(1, 5, 1), server(2, 5, 2), server(3, 5, 3), server(4, 5, 4)}), "4 3 2 "},
      {"one and a local new one", Json::array({server(1, 5, 1), server(2, 5, 2, 1, "S", "local")}), "1 "},
      {"equal weights", Json::array({server(1005, 1, 1), server(2005, 1, 1), server(1007, 1, 1)}), "1007 2005 1005 "},
      {"nothing", Json(), ""}};
  for (const auto& each : cases) EXPECT_EQ(indices(getRecommendServer(each.list)), each.recommended) << each.what;

  Json many = Json::array({server(900, 1, 0, 7, "")});
  for (int number = 1; number <= 23; ++number) many.add(server(number, 1, number, number));
  std::string names;
  for (const ServerGroup& group : groupServers(many)) names += group.name() + " ";
  EXPECT_EQ(names, "S21-S23服 S11-S20服 S1-S10服 OTH7-OTH7服 ");
  EXPECT_EQ(indices(groupServers(many)[0].servers), "23 22 21 ");
}

TEST(Servers, TheLatestAreRemembered) {
  const TestFolder folder;
  const auto kept = [] {
    std::string all;
    for (int place = 0; place < 5; ++place) all += store().get("server_id" + std::to_string(place)) + ",";
    return all;
  };
  for (const int index : {7, 9, 12}) rememberServer(index);
  EXPECT_EQ(kept(), ",,7,9,12,");
  rememberServer(9);
  EXPECT_EQ(kept(), ",,7,12,9,");
  for (const int index : {1, 2, 3}) rememberServer(index);
  EXPECT_EQ(kept(), "12,9,1,2,3,");
  EXPECT_EQ(indices(getCommonlyUsedServerList(Json::array({server(9, 1, 1), server(2, 1, 1), server(8, 1, 1)}))), "2 9 ");
}

TEST_F(LoginTest, TestersReachOtherServersByACode) {
  setenv("KELVORA_CONSOLE", "abcdefg", 1);
  doLogout();                                              // the next login view has the console
  pass(0.1);
  until([this] { return isShow("LoginAccount"); });
  unsetenv("KELVORA_CONSOLE");
  enterAccount("rich");
  if (part("pnl_notice")) tap("btn_notice_close");
  const auto type = [&](const char* code) {
    part("edit_console").text("");
    tap("edit_console");
    hostEvents().textInput(code);
    hostEvents().key(Key::Enter);
    pass(0.1);
  };
  const auto openBox = [&] {
    for (const bool opens : {false, false, true}) {
      tap("login_console");
      EXPECT_EQ(bool(part("edit_console")), opens);
    }
  };
  openBox();
  type("abcdefgmai");
  EXPECT_TRUE(says("输入错误"));
  type("abcdefgsocket");
  tap("btn_yes");
  EXPECT_TRUE(std::exchange(Config::ENABLE_SOCKET_DEBUG, false));
  part("socket_debug").remove();
  openBox();                                               // it has gone with the order
  type("abcdefgorders");
  type("set Probe A b");
  EXPECT_EQ(store().get("Probe"), "A b");
  type("dance");
  EXPECT_TRUE(says("没有这个指令"));
  type("abcdefgnoorders");
  tap("btn_yes");
  type("set Probe c");
  EXPECT_EQ(store().get("Probe"), "A b");
  type("ABCDEFGmainx1");
  EXPECT_TRUE(says("是否切换主服？"));
  tap("btn_yes");
  until([] { return !store().get("main_server_url").empty(); });
  until([this] { return isShow("LoginView"); });
}

}  // namespace
