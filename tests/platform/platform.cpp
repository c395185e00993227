/*
 * Drives the platform layer against a recorded host and checks what it sends, how it reads the
 * replies and what the player is shown. start() picks the system and puts in a bridge that writes
 * a call as one line, keeps it whole in last and answers through standIn(). host() sets the host's
 * reply to one method, answer() the game server's. Many replies arrive while pass() moves time on,
 * so those results are looked at after it. Sign-in data, the store and the session carry over
 * between the steps of a test, and several tests rely on that.
 */
#include "game/platform/platform.h"

#include "engine/data/store.h"
#include "engine/log.h"
#include "game/core/session.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/native.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/platform/variant.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

// "AppUtils.callUpdate(SISI)V https://a.b 1 text &", or with names: "AppUtils.callUpdate url=https://a.b force=1 callback=&".
std::string written(const NativeCall& call) {
  constexpr std::string_view kText = "Ljava/lang/String;";
  std::string line = call.type + "." + call.method + call.signature;
  // Shortens the Java string type wherever it stands in the signature. The loop ends because "S"
  // can never form the long name again.
  for (size_t at; (at = line.find(kText)) != std::string::npos;) line.replace(at, kText.size(), "S");
  // Android's arguments are a list told apart by position, those of iOS a map, whose names are
  // written too.
  const bool named = call.arguments.kind() == Json::Kind::Map;
  for (const std::string& name : call.arguments.fields()) {
    const Json value = call.arguments[name];
    // A callback's number differs from call to call, so "&" stands for it and the expected lines
    // can be fixed texts. Without a callback the value is written as it is.
    line += (named ? " " + name + "=" : " ") + (call.callback && value == call.callback ? "&" : value.text());
  }
  return line + "\n";
}

// The client on a system of the test's choice. The host's calls are kept, and answered from machine().operations.
struct PlatformTest : Stage {
  PlatformTest() {
    User::uid = 70012, User::account = {};
    User::server = Json::map({{"index", 7}, {"name", "s7"}});
    changing(InfoType::PLAYER) = Json::map({{"uname", "刘&备"}, {"ulevel", 30}, {"vip", 4}, {"ustate", 2}});
    store().set("main_server_url", "https://main");
    store().set("currentVersion", "1.8");
    LangManager::setLang("zh_cn");
    host("PlatformGetName", "sdk"), host("PlatformGetChannel", "c1");
    while (callback({}).whole() < 100) {}                  // so that no other argument looks like one
  }
  ~PlatformTest() override { setBridge(nullptr); }
  void start(const char* system) {
    machine().kind = system;
    // The record serves comparison as text; last keeps the arguments themselves for tests that
    // look inside one.
    setBridge([this](const NativeCall& call) {
      calls += written(call), last = call;
      return standIn(call);
    });
    Platform::init();
    // Calls made while the platform starts are dropped, so a test's record begins with its own.
    calls.clear();
  }
  void host(const char* method, const Json& value) {       // answers so from now on
    machine().operations[method] = [value](const Json&) { return value; };
  }
  std::string taken() { return std::exchange(calls, {}); }

  std::string calls;
  NativeCall last;
};

TEST_F(PlatformTest, ADesktopAnswersItself) {
  start("linux");
  EXPECT_EQ(Platform::getPlatformName() + Platform::getChannel() + Platform::getPlatformOSType(), "local0local");
  EXPECT_EQ(Platform::callNativeSelfFunc("getGameName").text(), "Kelvora");
  EXPECT_EQ(Json::parse(Platform::callNativeSelfFunc("getLanguageMap").text()).el(1).el(1).text(), "zh_cn");
  EXPECT_FALSE(Platform::callNativeSelfFunc("getWeather"));   // which no build knows
  const Json prices = Json::parse(Platform::callNativeSelfFunc("getPriceInfo").text());
  EXPECT_EQ(prices["price"].el(1), Json::array({30, 2, 300}));
  EXPECT_EQ(prices["gift"]["price"].size(), 34);
  EXPECT_TRUE(Platform::isFunctionOpen("vorn_flash"));
  EXPECT_FALSE(Platform::isFunctionOpen("rateApp") || Platform::isFunctionOpen("dataEye"));
  int started = 0, shared = 0;
  Platform::startNewVersionUpdate(session(), "https://a.b", true, "", [&] { ++started; });
  Platform::inviteFriend(session(), [&](bool ok) { shared += ok; });
  // One comes from the update, whose continuation runs at once, and one from the invitation, which
  // is answered with true. Neither needed time to pass.
  EXPECT_EQ(started + shared, 2);
  Platform::doSubmitGameInfo();
  EXPECT_EQ(taken(), "");
  // Comes after the record was checked: leaving the game puts a question on the screen first.
  Platform::doExitGame();
  pass(0.1);
  EXPECT_TRUE(says("确定结束游戏吗？"));
}

TEST_F(PlatformTest, ASettingAnswersInTheHostsPlace) {
  folder.put("host.json", R"({"getLanguageMap": [["zh_cn"], ["en_us"]], "PlatformGetName": "sdk7"})");
  // The variable has to be set before start(). The file then also wins over the "sdk" that the
  // fixture gives as the platform's name.
  setenv("KELVORA_HOST", (folder.path + "/host.json").c_str(), 1);
  start("linux");
  EXPECT_EQ(Platform::callNativeSelfFunc("getLanguageMap").text(), R"([["zh_cn"],["en_us"]])");
  // The same file serves Android, where the host would otherwise have been asked.
  start("android");
  EXPECT_EQ(Platform::getPlatformName(), "sdk7");
  // The environment belongs to the whole process, so later tests would read this file too. A
  // failed EXPECT does not return, so this line is still reached.
  unsetenv("KELVORA_HOST");
}

TEST_F(PlatformTest, SpeaksAsTheHostUnderstands) {
  struct Case {
    std::function<void()> call;
    // The line expected on either system; an empty one means that nothing may be sent there. The
    // two can differ in content as well: iOS gets no "new" text with callUpdate.
    const char *android, *ios;
  };
  using namespace Platform;
  // Takes whatever arguments a callback is given, so it fits the different share calls.
  const auto ignore = [](auto&&...) {};
  const Case cases[] = {
      {[] { getNetState(); }, "AppUtils.getNetState()I", "AppUtils.getNetState"},
      {[] { openUrl("https://a.b"); }, "AppUtils.openUrl(S)V https://a.b", "AppUtils.openUrl url=https://a.b"},
      {[&] { startNewVersionUpdate(session(), "https://a.b", true, "new", [] {}); }, "AppUtils.callUpdate(SISI)V https://a.b 1 new &",
       "AppUtils.callUpdate url=https://a.b force=1 callback=&"},
      {[] { isSimulator(); }, "AppUtils.Issimulator()S", ""},
      {[] { isFunctionOpen("rateApp"); }, "SelfUtils.isFunctionOpen(S)I rateApp", "SelfUtils.isFunctionOpen param1=rateApp"},
      {[] { logThirdPay("web", 30); }, "SelfUtils.logThirdPay(SI)V web 30", "SelfUtils.logThirdPay param1=web param2=30"},
      {[&] { shareLinkUrl(session(), ignore, "https://a.b", "t"); }, "MyPlatform.PlatformShareLink(ISS)V & https://a.b t",
       "MyPlatform.PlatformShareLink callback=& linkurl=https://a.b title=t"},
      {[&] { shareLocalPicture(session(), "a.png", ignore); }, "MyPlatform.PlatformShareScreenshots(S)V a.png",
       "MyPlatform.PlatformShareScreenshots callback=& outputFile=a.png"},
      {[] { showPrivacy(Privacy::Policy); }, "MyPlatform.showPrivacy(I)V 1", ""},
      {[] { openNaverCafe(); }, "MyPlatform.PlatformOpenNaverCafe(I)V 70012", "MyPlatform.PlatformOpenNaverCafe uid=70012"},
      {[] { TalkingData::setAccount("7_70012"); }, "TalkingData.setAccount(S)V 7_70012", "TalkingDataLog.setAccount 1=7_70012"},
  };
  for (const char* system : {"android", "ios"}) {
    start(system);
    // The answer is in place before Config::init() runs, and what that call sends is dropped
    // before the table is walked.
    host("isTDLogOpen", 1);
    Config::init();
    taken();
    for (const Case& c : cases) {
      taken();
      c.call();
      const std::string expected = onIos() ? c.ios : c.android;
      EXPECT_EQ(taken(), expected.empty() ? "" : expected + "\n");
    }
  }
  host("getClipText", "code 7");                           // the host of iOS returns it
  std::string text;
  // The text is compared with no pass() in between, so the callback has to run before
  // getClipText() returns.
  getClipText(session(), [&](const std::string& got) { text = got; });
  EXPECT_EQ(text, "code 7");
}

TEST_F(PlatformTest, AFailedCallNamesItselfButNotItsArguments) {
  for (const auto& [system, message] : {std::pair{"android", "native call error: AppUtils:openUrl:params:(Ljava/lang/String;)V"},
                                        std::pair{"ios", "native call error: AppUtils:openUrl:params"}}) {
    start(system);
    // An empty optional is how the bridge reports a failed call.
    setBridge([](const NativeCall&) { return std::nullopt; });
    Errors::guarded("test", [] { Platform::openUrl("https://secret"); });
    // The error names type, method and, on Android, the signature. The address passed to openUrl()
    // must not show up in it, as arguments can be private.
    EXPECT_EQ(takeErrors(), std::vector{std::string("test: ") + message});
  }
}

TEST_F(PlatformTest, SignsInAndOut) {
  struct Case {
    const char* system;
    // Android answers with one text, "result|user|session|type", and iOS with a map, whose code
    // may be a number or a text.
    Json answer;
    bool ok;
  };
  const auto named = [](const Json& code) { return Json::map({{"code", code}, {"userId", "a1"}, {"sessionId", "s1"}, {"login_type", 2}}); };
  // A failure follows a success twice, in the second and the last row, so data left over from the
  // earlier sign-in would show.
  const Case cases[] = {{"android", "success|a1|s1|2", true},
                        {"android", "cancel|a1|s1|2", false},
                        {"android", "", false},
                        {"ios", named(0), true},
                        {"ios", named("0"), true},
                        {"ios", named(1), false}};
  for (const Case& c : cases) {
    host("PlatformLogin", c.answer);
    start(c.system);
    std::string result;
    const auto then = [&](bool ok) { result += ok ? "in " : "out "; };
    Platform::doLogin(session(), then);
    // doLogin() must return before its callback runs; the result comes with pass().
    EXPECT_EQ(result, "") << "the host answers later";
    pass(0.1);
    EXPECT_EQ(result, c.ok ? "in " : "out ") << c.system << c.answer.write();
    EXPECT_EQ(Platform::hasLogin(), c.ok);
    // Joined without gaps, "a1", "s1" and 2 make "a1s12". After a failure the three together leave
    // just "-1".
    EXPECT_EQ(Platform::getLoginName() + Platform::getLoginPassword() + Platform::getLoginType().text(), c.ok ? "a1s12" : "-1");
  }

  host("PlatformLogin", "success|a2|s2|1");
  start("android");
  host("PlatformLogout", "bye");
  int logins = 0;
  // Signing out leads straight into a new sign-in, and the callback reports the end of that one.
  // Two answers have to come in, hence the longer pass().
  Platform::doLogout(session(), [&](bool ok) { logins += ok; });
  pass(0.2);
  // The order matters: the account is left before the next one is asked for.
  EXPECT_EQ(taken(), "MyPlatform.PlatformLogout(I)V &\nMyPlatform.PlatformLogin(I)V &\n");
  EXPECT_EQ(logins, 1);

  host("PlatformIsNeedExitReLogin", 1);
  hostCalls("switchAccount");                              // the player has left the account in the SDK
  // The sign-in is gone at once, whereas the user's number is cleared with a later update.
  EXPECT_FALSE(Platform::hasLogin());
  pass(kUpdate);
  EXPECT_EQ(User::uid, 0);
}

TEST_F(PlatformTest, BuildsWithoutSdkUseTheirOwnForm) {
  // This name makes even Android use the game's own form; on Linux the same form appears without
  // it.
  host("PlatformGetName", "nosdk");
  for (const char* system : {"linux", "android"}) {
    start(system);
    int logins = 0;
    Platform::doLogin(session(), [&](bool ok) { logins += ok; });
    // An empty name and password are not taken and the callback stays waiting, so the next entry
    // is the first to count.
    Platform::accountEntered("", "");
    Platform::accountEntered("guan", "yu");
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(Platform::getLoginName() + Platform::getLoginPassword() + Platform::getLoginType().text(), "guanyu1");
    Platform::doPay(session(), {.tradeCode = 1, .money = 6, .payType = 1});
    pass(0.1);
    EXPECT_TRUE(says("local 类型的服务器无法支付"));
    // The text is also a part of "MyPlatform.PlatformLogin", so a call to the SDK would be found.
    EXPECT_EQ(taken().find("Platform.PlatformLogin"), std::string::npos);
  }
}

TEST_F(PlatformTest, RemindsAGuestUntilTheAccountIsBound) {
  host("PlatformLogin", "success|guest|s1|2");
  start("android");
  Platform::doLogin(session(), [](bool) {});
  pass(0.1);
  std::string way;
  const auto remind = [&](bool atLogin) {
    Platform::showBindingAccount(session(), atLogin, [&] { way += "bound "; }, [&] { way += "success "; }, [&] { way += "closed "; });
    pass(0.1);
  };
  User::account.isNewUser = true;
  // A new user is left alone at sign-in: the window reports itself closed at once, with nothing to
  // tap.
  remind(true);
  EXPECT_EQ(way, "closed ");
  // Away from sign-in the same user does get the window, which stays for the next three attempts.
  remind(false);
  // First attempt: the player cancels in the SDK, and the button can be tapped again.
  host("bindingAccount", "cancel");
  tap("btn_yes");
  pass(0.2);
  host("bindingAccount", "success|a1|s2|1");
  // Second attempt: the SDK agrees but the game server refuses. While its reason is shown the
  // button is away, and it is back a second later.
  answer("bindingAccount", Json::array({0, "已被绑定"}));
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("已被绑定"));
  EXPECT_FALSE(part("btn_yes"));
  pass(1);
  // Third attempt: both agree.
  answer("bindingAccount", Json::array({1, Json::array({0, "wm88"}), "g1"}));
  tap("btn_yes");
  pass(0.2);
  // User, session and type come from the SDK's latest answer, "success|a1|s2|1", followed by the
  // platform's name and channel.
  EXPECT_EQ(sent("bindingAccount"), Json::array({"a1", "s2", "1", "sdk", "c1", ""}));
  EXPECT_EQ(Platform::getLoginName(), "a1");
  // The account is bound by now, so no window opens and the first callback runs.
  remind(false);
  EXPECT_EQ(way, "closed success bound ");
}

TEST_F(PlatformTest, PaysAndSaysSo) {
  struct Case {
    const char* system;
    int payType;
    Json answer;
    const char* text;
    int64_t cpid;
  };
  const char *const gold = "您购买的物品将在30秒内到账", *const card = "月卡邮件将在60秒内发送";
  // The order is number 123. An answer counts as naming it just when it has the form "123_99":
  // another number, no underscore or a second underscore leaves cpid at 0, yet the player still
  // gets the message.
  const Case cases[] = {{"android", 1, "success|123_99", gold, 123},
                        {"android", 2, "success", card, 123},   // the order's own number stands in
                        {"android", 1, "success|124_7", gold, 0},
                        {"android", 1, "success|123", gold, 0},
                        {"android", 1, "success|123_7_1", gold, 0},
                        {"android", 1, "cancel", "", 0},
                        {"ios", 1, Json::map({{"result", "success|123_5"}}), gold, 123},
                        {"ios", 2, Json::map({{"code", "0"}}), card, 123},
                        {"ios", 1, Json::map({{"result", "failed"}, {"code", 0}}), "", 0},
                        {"ios", 1, Json::map(), "", 0}};
  answer("getTradeCode", Json::array({"1", 123}));
  int64_t cpid = 0;
  session().on(EventName::PAY_SUCCESS, [&](const Json& detail) { cpid = detail["cpid"].whole(); });
  for (const Case& c : cases) {
    start(c.system);
    host("PlatformPay", c.answer);
    // Cleared for each case, or the number of the case before could pass for this one's.
    cpid = 0;
    const int fetched = times("getPlayerInfo");
    Platform::buyItem(Json::array({30, c.payType, 300}), "nowhere");
    EXPECT_EQ(sent("getTradeCode"), Json::array({"sdk|c1", 3000, 7, c.payType, 0}));
    pass(1);
    EXPECT_EQ(last.method, "PlatformPay");
    // Looks for both messages, so that a monthly card's text cannot appear for gold or the other
    // way round.
    for (const char* text : {gold, card}) EXPECT_EQ(says(text), text == c.text) << c.answer.write();
    // There is a message to close just where the case expects one.
    if (*c.text) tap("btn1");
    EXPECT_EQ(cpid, c.cpid) << c.answer.write();
    pass(5);
    // The player's data is fetched once more whatever the outcome, cancelled payments included.
    EXPECT_EQ(times("getPlayerInfo"), fetched + 1);
  }

  answer("getTradeCode", Json::array({0, "今日已达上限"}));
  // The payments above are still in the record and would be found by the search below.
  taken();
  Platform::buyItem(Json::array({30, 2, 300}));
  pass(0.2);
  EXPECT_TRUE(says("今日已达上限"));
  // Without an order number from the server the SDK must not be opened.
  EXPECT_EQ(taken().find("PlatformPay"), std::string::npos);
}

TEST_F(PlatformTest, TheEndOfAnOrderIsToldOnce) {
  start("ios");
  for (const char* code : {"0", "1"}) {
    SCOPED_TRACE(code);
    const Json answer = Json::map({{"code", code}});
    const bool isPaid = *code == '0';
    // A list and not a flag, so a second report would show as a second entry.
    std::vector<bool> ended;
    host("PlatformPay", answer);
    Platform::doPay(session(), {.tradeCode = 5, .money = 6, .payType = 1}, [&](bool paid) { ended.push_back(paid); });
    pass(0.1);
    EXPECT_EQ(ended, std::vector{isPaid});
    EXPECT_EQ(says("支付成功"), isPaid);
    if (isPaid) tap("btn1");
    // The message was closed with btn1, so seeing it again would mean that the second report was
    // taken for a new payment.
    payEnded(answer);                                      // the system says so as well
    EXPECT_FALSE(says("支付成功"));
  }
}

TEST_F(PlatformTest, AnOrderNamesTheAccountThatPays) {
  host("PlatformLogin", "success|a1|s1|1");
  start("android");
  Platform::doLogin(session(), [](bool) {});
  pass(0.1);
  const auto payer = [&] {
    Platform::doPay(session(), {.tradeCode = 5, .money = 6, .payType = 1, .product = "60元宝"});
    // On Android the order travels as JSON text in the first argument; el() counts from 1.
    return Json::parse(last.arguments.el(1).text());
  };
  Platform::setServerLoginId("wm4711"), Platform::setGameLoginId("g1"), Platform::setPayUrl("https://pay");
  const Json order = payer();
  // The letters "wm" are cut from the server's id, so "wm4711" is sent as "4711".
  EXPECT_EQ(order["login_id"].text() + order["game_login_id"].text() + order["pay_url"].text(), "4711g1https://pay");
  // The order's number joins the trade code 5 and the server's index 7.
  EXPECT_EQ(order["order_id"].text() + order["user_name"].text() + order["order_money"].text(), "5_7刘&备6");
  Platform::setServerLoginId("ab12");
  // An id that does not begin with "wm" is not used, and the SDK's user name takes its place.
  EXPECT_EQ(payer()["login_id"].text(), "a1");
  Platform::setServerLoginId("wm4711");
  renewSession();
  // A new session forgets both ids that were set, while the SDK's sign-in lives on: the first
  // field falls back to "a1" and the second is empty.
  EXPECT_EQ(payer()["login_id"].text() + payer()["game_login_id"].text(), "a1");
}

TEST_F(PlatformTest, OpensTheCustomerService) {
  std::string opened;
  // The comma keeps the address first and then returns the inner function as the result.
  machine().open = [&](const std::string& address) { return opened = address, [] { return true; }; };
  start("linux");
  Platform::openHelpAdviceUrl(Platform::Asking::Adviser);
  // The name's bytes are percent-encoded, and so is its "&", as "%26"; left bare it would begin a
  // new field of the query.
  EXPECT_EQ(opened,
            "https://main/vorn_kefu/client/main.php?type=7&pid=game&pltid=0&sid=7&uid=70012&uname=%E5%88%98%26%E5%A4%87&uversion=1.8"
            "&uphone=win32&ulv=30&uvip=4&platform=local&ustate=2&deviceID=2_12345&lang=zh_cn");
  start("ios");
  host("getDeviceUUID", "u1");
  Platform::openHelpAdviceUrl(Platform::Asking::Guest);
  // On iOS the address goes out through the host, so it is read from the last call. A guest's page
  // carries zeros and an empty name although a player is loaded.
  EXPECT_EQ(last.arguments["url"].text(),
            "https://main/vorn_kefu/client/main.php?pid=game&pltid=0&sid=0&uid=0&uname=&uversion=1.8&uphone=ios&ulv=0"
            "&uvip=0&platform=sdk&ustate=0&deviceID=0_u1&lang=zh_cn");
}

TEST_F(PlatformTest, AsksForARatingUntilThereIsOne) {
  start("android");
  host("isFunctionOpen", 1);
  // "later" leaves nothing behind, so the next rateApp() asks again; "yes" is logged with the
  // server.
  host("rateApp2", "later");
  Platform::rateApp();
  pass(0.1);
  host("rateApp2", "yes");
  Platform::rateApp();
  pass(0.2);
  EXPECT_EQ(sent("logUserAppRate"), Json::array({11}));
  EXPECT_TRUE(says("欢迎反馈"));
  // Writing the store out and reading it back proves that the answer outlives a restart.
  store().flush(), store().reload();
  taken();
  Platform::rateApp();
  // The host is asked whether rating is open, but rateApp2 is not called again.
  EXPECT_EQ(taken(), "SelfUtils.isFunctionOpen(S)I rateApp\n");
}

}  // namespace
