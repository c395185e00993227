// From the first scene to the login, against the web back-end in this process.
#include "game/start/start.h"

#include <mutex>

#include "engine/data/http.h"
#include "engine/data/store.h"
#include "engine/draw/picture.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "game/core/game_state.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"
#include "game/shell/error_screen.h"
#include "server/web/back_end.h"
#include "tests/stage.h"

namespace {

struct Start : Stage {
  std::vector<std::string> reports, opened;
  std::mutex reporting;                                    // the back-end hears them on a thread of its own
  server::WebBackEnd web{{.report = [this](std::string_view text) {
    const std::lock_guard lock(reporting);
    reports.emplace_back(text);
  }}};

  Start() {
    setenv("no_proxy", "127.0.0.1", 1);
    LangManager::setLang("zh_cn");                         // as for whoever has chosen before
    host("getMainServer", web.address());
    machine().open = [this](const std::string& address) {
      opened.push_back(address);
      return [] { return true; };
    };
  }
  ~Start() override {
    unsetenv("KELVORA_KEEP_PATCHES");
    pictures::onMissing(nullptr);
    Files::setPackage("");
    LangManager::setLang("zh_cn"), LangManager::install(); // for the tests that come
  }
  static void host(const char* operation, const Json& answer) {
    machine().operations[operation] = [answer](const Json&) { return answer; };
  }
  std::vector<std::string> reported() {
    const std::lock_guard lock(reporting);
    return reports;
  }
  void check(const char* update) {
    web.play(update);
    openDialog("VersionManager");
  }
};

TEST_F(Start, AFirstStartLeadsThroughLanguageSplashAndPatchesToTheLogin) {
  setenv("KELVORA_KEEP_PATCHES", "1", 1);
  machine().language = "en_gb";
  web.play("patches");
  const Size title = pictures::find("flash/login/title.png")->size();
  startClient();
  hostEvents().backKey();                                  // too early
  EXPECT_FALSE(says("English"));
  pass(kUpdate);
  EXPECT_EQ(text("lbl_title"), "Language");
  tap("lang_item");                                        // the topmost is the last: English
  EXPECT_EQ(text("btn_ok"), "OK");
  tap("btn_ok");
  EXPECT_EQ(getGameState(), GameState::CHECK_LANG_END);
  pass(1.9);
  EXPECT_EQ(getGameState(), GameState::CHECK_LANG_END);
  pass(0.3);
  EXPECT_EQ(getGameState(), GameState::CHECK_VERSION);
  EXPECT_EQ(text("lbl_ver"), "Version 1.8.21");
  until([&] { return says("Updated. Tap OK to play."); });
  EXPECT_EQ(text("lbl_msg"), "Updated. Entering the game...");
  tap("btn1");
  EXPECT_EQ(getGameState(), GameState::LOGIN);
  EXPECT_TRUE(says("春日大典已经开启"));                           // of the patched layout
  until([&] { return text("lbl_ver") == "V 1.8.23"; });
  EXPECT_NE(pictures::find("flash/login/title.png")->size(), title);

  check("patches");                                        // nothing is newer now
  until([] { return getGameState() == GameState::LOGIN; });
  unsetenv("KELVORA_KEEP_PATCHES");
  check("none");                                           // the desktop runs the packaged files
  until([] { return getGameState() == GameState::LOGIN; });
  EXPECT_FALSE(says("春日大典"));
  until([&] { return text("lbl_ver") == "V 1.8.21"; });
  EXPECT_EQ(pictures::find("flash/login/title.png")->size(), title);
}

TEST_F(Start, ABadPatchKeepsTheGoodOnesAndSaysWhy) {
  for (const auto& [update, code] : {std::pair{"cut", "(1)"}, {"damaged", "[3]uncompress error"}, {"escaping", "[3]uncompress error"}}) {
    store().set("originVersion", "");
    check(update);
    until([&] { return says(code); });
    EXPECT_EQ(VersionManager::getVersion(), "1.8.22") << update;
    EXPECT_TRUE(Files::exists(VersionManager::getHotUpdateDir() + "lang/zh_cn/Lang.json")) << update;
    EXPECT_FALSE(Files::exists(Files::writable("outside.txt")) || Files::exists(VersionManager::getHotUpdateDir() + "good.txt")) << update;
    EXPECT_FALSE(running.quitting());
  }
  tap("btn1");
  EXPECT_TRUE(running.quitting());
}

TEST_F(Start, WithoutRoomForAPatchTheInstalledVersionIsPlayed) {
  Files::remove(VersionManager::getHotUpdateDir());
  ASSERT_TRUE(Files::write("patch", "nothing can be put here"));
  check("patches");
  until([&] { return says("存储空间不足或无法写入"); });
  tap("btn1");
  until([this] { return isShow("LoginView"); });
  EXPECT_FALSE(running.quitting());
  EXPECT_EQ(VersionManager::getVersion(), "1.8.21");
}

TEST_F(Start, AskedBeforeAPatchCostsData) {
  host("getNetState", 2);
  check("patches");
  until([&] { return says("2个更新包"); });
  EXPECT_TRUE(says("非WIFI"));
  EXPECT_EQ(VersionManager::getVersion(), "1.8.21");
  tap("btn_no");
  EXPECT_TRUE(running.quitting());
}

TEST_F(Start, KeepsItsPatchesWhileTheSettingsCantBeRead) {
  const std::string settings = Files::writable("store.json"), patch = VersionManager::getHotUpdateDir() + "res/patched.txt";
  ASSERT_TRUE(Files::write("patch/res/patched.txt", "new"));
  Files::remove(settings);
  Files::makeFolder(settings);                             // which nobody can read as a file
  store().reload();
  VersionManager::forgetOldPatches();
  EXPECT_TRUE(Files::exists(patch));
  Files::remove(settings);
  store().reload();
  VersionManager::forgetOldPatches();                      // a new installation
  EXPECT_FALSE(Files::exists(patch));
}

TEST_F(Start, OffersInstallationPackages) {
  check("package-2");
  until([&] { return says("请前往下载最新版本"); });
  tap("btn_yes");
  EXPECT_EQ(opened, std::vector{web.address() + "/install"});
  check("package-2-forced");
  until([&] { return says("请前往下载最新版本"); });
  EXPECT_FALSE(part("btn_no"));
  check("package-9");
  until([&] { return says("未定义的下载类型"); });
  EXPECT_FALSE(part("btn_no"));
  check("package-4");
  until([&] { return says("请去相应平台"); });
  tap("btn_no");
  EXPECT_EQ(getGameState(), GameState::LOGIN);
  check("package-1-patches");
  until([&] { return says("请前往下载最新版本"); });
  tap("btn_no");
  until([&] { return says("更新成功"); });
  setenv("KELVORA_KEEP_PATCHES", "1", 1);
  tap("btn1");
  EXPECT_TRUE(says("更新已经生效"));                             // of the patched text table
}

TEST_F(Start, AnAnswerThatMakesNoSenseEndsInAMessage) {
  check("error-page");
  until([&] { return says("服务器数据格式错误"); });
  EXPECT_TRUE(says("Bad Gateway"));
  check("refusal");
  until([&] { return says("网络不给力"); });
  Platform::doExitGame();
  tap("btn_no");
  pass(0.3);                                               // he stays, and the way on comes back
  web.play("none");
  tap("btn_yes");                                          // try again
  until([] { return getGameState() == GameState::LOGIN; });
}

TEST_F(Start, AddressesSayWhoAsks) {
  const std::string client = "platform=local&channel=0&ver=1.8.21&installedVersion=1.8.21", local = "&isLocal=qoxu318pwmda";
  LangManager::setLang("zh_cn");
  EXPECT_EQ(Config::getUpdateUrl(true), web.address() + "/gamemain/update.php?func=update&" + client + "&platformOS=local&langs=" +
                                            Http::form(Json::map({{"", LangManager::getBaseLangsToString()}})).substr(1) + "&hotUpdateTest=1" +
                                            local);
  store().set("main_server_url", "https://other"), store().set("server_id4", "7");
  EXPECT_EQ(Config::getServerListUrl(true), "https://other/gamemain/server_list.php?func=serverlist&" + client +
                                                "&recsid=0&lang=zh_cn&platformOS=local" + local + "&reco=1&lastLogin=7");
  EXPECT_EQ(Config::getChangeMainServerUrl("a&b=c"),
            web.address() + "/gamemain/server_list.php?func=chmain&" + client + "&recsid=0&lang=zh_cn&platformOS=local&field=a%26b%3Dc");
}

TEST_F(Start, ErrorsAreReportedOnceAndLeaveTheClientRunning) {
  catchErrors();
  machine().kind = "android";
  const auto fail = [] { throw std::runtime_error("10% & more"); };
  timers().after(0, fail), timers().after(0, fail);
  until([&] { return !reported().empty(); });
  EXPECT_EQ(text("btn_back"), "退出游戏");
  EXPECT_TRUE(says("10% & more"));
  Errors::handle("resources", "res/a.png", Errors::Harm::Slight);
  until([&] { return reported().size() == 2; });
  part("error_screen").remove();
  Errors::handle("battle", "over", Errors::Harm::Passing);
  until([&] { return reported().size() == 3; });
  tap("btn_back");
  EXPECT_FALSE(part("error_screen") || running.quitting());
  EXPECT_TRUE(reported()[0].ends_with("10% & more"));
}

}  // namespace
