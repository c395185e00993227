// A session from its loading to the logout, and the next one.
#include "engine/draw/canvas.h"
#include "engine/draw/picture.h"
#include "engine/host/audio.h"
#include "engine/time.h"
#include "engine/ui/loading_bar.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/login/game_login.h"
#include "game/net/connect_manager.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/shell/loading.h"
#include "game/tasks/story_fight.h"
#include "game/ui/hold.h"
#include "tests/stage.h"

namespace {

class Covering : public Dialog {                           // runs what it is opened with
  void open(const Args& arguments) override { arguments.call(1)({}); }
};
const DialogEntry<Covering> covering{"Covering", {.layout = "Kit", .full = true}};

using Shell = Stage;

TEST_F(Shell, LoadsStepByStepUpToTheCity) {
  std::string heard;
  session().on(EventName::PUSH_GOLD_UPDATE, [&](const Json&) { heard = getGameState(); });
  load();
  push(61);
  std::string captions, last;
  for (int updates = 0; updates < 300 && part("loadingbar"); ++updates, pass(kUpdate))
    if (const std::string now = text("title"); now != last) captions += (last = now) + "|";
  EXPECT_TRUE(captions.ends_with(
      "初始化模块...|加载信息栏|初始化界面...|初始化城市...|初始化世界...|初始化工具...|加载建造队列...|初始化资源田...|加载生产队列...|"
      "加载初始玩家数据...|初始化玩家指南...|初始化界面事件...|初始化城池状态...|进入游戏...|"))
      << captions;
  EXPECT_EQ(heard, GameState::IN_GAME);
  EXPECT_EQ(GameUI::getCurUIName(), "City");
}

TEST_F(Shell, TheLoadingBarCreepsOnWhereAStepTakesLong) {
  const auto percent = [this] { return part("loadingbar").as<LoadingBar>()->percent(); };
  Loading::start();
  Loading::setProgress(40, 50);
  pass(3.1);
  EXPECT_EQ(percent(), 46);
  Loading::setProgress(53, 53);
  pass(3.1);
  EXPECT_EQ(percent(), 53);
}

TEST_F(Shell, OneMainScreenShowsWithItsBars) {
  enterCity();
  std::string switches;
  session().on(EventName::GAMEUI_SWITCH, [&](const Json& to) { switches += to["curUIName"].text() + " "; });
  const NodePtr bar = make();
  running.scene()->add(bar);
  GameUI::addBar(Widget(bar), {"City"});
  EXPECT_TRUE(bar->visible());
  showDialog("Covering");
  EXPECT_FALSE(bar->visible() || part("btn_more"));
  DialogManager.closeAllDialog();
  EXPECT_TRUE(bar->visible());
  GameUI::switchUI("City");
  tap("btn_toworld"), pass(1);
  EXPECT_FALSE(bar->visible());
  tap("btn_tocity"), pass(1);
  EXPECT_TRUE(bar->visible());
  EXPECT_EQ(switches, "MapModNext City ");
}

TEST_F(Shell, EachPlaceHasItsOwnMusic) {
  enterCity();
  std::string music;
  Audio::listen([&](std::string_view file) {
    if (file.find("bg_") != file.npos) music = file;
  });
  playStoryFight(StoryFight::Robbers, [] {});
  pass(1);
  EXPECT_EQ(music, "res/sound/bg_battle.mp3");
  tap("btn_quick"), pass(1);
  EXPECT_EQ(music, "res/sound/bg_city.mp3");
  GameUI::switchUI("MapModNext");
  EXPECT_EQ(music, "res/sound/bg_map.mp3");
  showDialog("BattleArenaMain");
  EXPECT_EQ(music, "res/sound/bg_arena.mp3");
  DialogManager.closeAllDialog();
  EXPECT_EQ(music, "res/sound/bg_map.mp3");
}

TEST_F(Shell, EverySoundHasItsFile) {
  for (int type = 1; type <= static_cast<int>(SoundType::LETTER); ++type)
    EXPECT_NE(SoundPlayer::getSoundPathByType(static_cast<SoundType>(type)), "") << type;
}

TEST_F(Shell, TheSameSoundTwiceAtOnceIsHeardOnce) {
  SoundPlayer::create();
  int heard = 0;
  Audio::listen([&](std::string_view) { ++heard; });
  for (int times = 1; times <= 2; ++times) {
    for (int side = 0; side < 2; ++side) SoundPlayer::play(SoundType::BATTLE_ATTACK);
    EXPECT_EQ(heard, times);
    pass(0.1);
  }
}

// Wherever the logout comes from, nothing of the session is heard afterwards, and nothing of it holds the screen.
TEST_F(Shell, LogoutLeavesNothingBehind) {
  const std::pair<const char*, Fn> ways[] = {{"a tap", [&] { tap("btn_more"), tap("btn_logout"), tap("btn_yes"); }},
                                             {"a reply", [] { ask(session(), Request("getUserResource"), [](const Reply&) { doLogout(); }); }},
                                             {"an event",
                                              [&] {
                                                session().on(EventName::PUSH_GOLD_UPDATE, [](const Json&) { doLogout(); });
                                                push(61);
                                              }},
                                             {"an opening dialog", [&] { showDialog("Covering", [] { doLogout(); }); }},
                                             {"below a window", [] { tell(Tell::Window, runs("请稍候")), doLogout(); }},
                                             {"two places", [] { doLogout(), doLogout(); }}};
  for (const auto& [way, leave] : ways) {
    SCOPED_TRACE(way);
    logIn("rich");
    enterCity();
    std::string heard;
    const auto hear = [&](const char* what) { return [&heard, what](auto&&...) { heard += what; }; };
    answer("never", Json());
    ask(session(), Request("never").wait(Wait::Quiet).ended(hear("answer ")), hear("reply "));
    const EventCenter::Handle clock = EventCenter::addEventListener(EventName::WORLD_TIME_CLICK, hear("clock "));
    session().keep(holdTouches({}, -1));
    int told = 0;
    session().on(EventName::LOGOUT, [&](const Json&) { ++told; });
    leave();
    pass(kUpdate);
    heard.clear();
    pass(3);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(getGameState(), GameState::LOGIN);
    EXPECT_TRUE(hostOf(Host::Info).order().empty());       // or it would take the escape key
    EXPECT_FALSE(part("loadingbar") || part("shield") || part("btn_more") || isShow("Covering"));
    EventCenter::removeEventListener(EventName::WORLD_TIME_CLICK, clock);
    for (const std::string& error : takeErrors()) EXPECT_NE(error.find("firstReq=never"), error.npos) << error;
  }
}

TEST_F(Shell, LogoutStopsTheLoading) {
  load();
  for (int updates = 0; updates < 300 && text("title") != "初始化世界..."; ++updates) pass(kUpdate);
  EXPECT_TRUE(part("loadingbar"));
  doLogout();
  pass(3);
  EXPECT_FALSE(part("loadingbar"));
  EXPECT_EQ(getGameState(), GameState::LOGIN);
  EXPECT_EQ(GameUI::getCurUIName(), "");
}

TEST_F(Shell, ALongStayInTheBackgroundRenewsTheLineUnderTheScreens) {
  User::main_server = server.address();
  Platform::accountEntered("rich", "password");
  GameLogin::login();
  pass(5);
  ConnectManager::create(GameLogin::reLoginInGame);
  machine().kind = "android";
  const auto stayAway = [&](int seconds, bool losesIt = false) {
    EventCenter::dispatchEvent(EventName::PROCESS_DEACTIVE);
    Time::advance(seconds);
    if (losesIt) GameSocket::close("gone");
    EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE, Json::map({{"realActive", true}}));
    if (losesIt) EXPECT_TRUE(touchesHeld(ZORDER::INFO_WINDOW)) << "a \"yes\" would be refused now";
    pass(1);
  };
  tap("btn_toworld"), pass(1);
  const Dialog* world = DialogList::shown("MapModNext");
  std::string key = User::uidkey;
  stayAway(1679);
  EXPECT_EQ(User::uidkey, key);
  for (const bool losesIt : {false, true}) {
    stayAway(1681, losesIt);
    EXPECT_NE(std::exchange(key, User::uidkey), User::uidkey);
    EXPECT_TRUE(world && DialogList::shown("MapModNext") == world);
    EXPECT_FALSE(touchesHeld() || says("和服务器连接已断开"));
  }
  load();
  stayAway(1681);
  EXPECT_EQ(getGameState(), GameState::LOGIN);
}

TEST_F(Shell, TheNextPlayerFindsNothingOfTheLast) {
  constexpr std::pair<InfoType::Id, const char*> kinds[] = {
      {InfoType::WEAPON, "getWeaponInfo"}, {InfoType::SEASONTREASURE, "getUserSeasonTalisman"}, {InfoType::BAG, "getUserEquip"}};
  enterCity();
  const std::string name = Uinfo::getPlayerName();
  for (const auto& [type, command] : kinds) {
    EXPECT_TRUE(Uinfo::getInfoFromLocal(type).size()) << command;
    answer(command, Json::array({0, ""}));
  }
  doLogout();
  pass(0.1);
  logIn("beginner");
  enterCity();
  EXPECT_NE(Uinfo::getPlayerName(), name);
  for (const auto& [type, command] : kinds) EXPECT_FALSE(Uinfo::getInfoFromLocal(type).size()) << command;
}

TEST_F(Shell, ALogoutLeavesNoPictures) {
  Canvas canvas;
  const auto watch = [&](int updates) {
    for (; updates > 0; --updates) pass(kUpdate), running.paint(canvas);
  };
  enterCity();
  GameUI::switchUI("MapModNext");                          // whose ground is painted for it alone
  watch(60);
  doLogout();
  watch(3);
  const int pages = atlas().pages();
  pictures::release();
  watch(1);
  EXPECT_EQ(atlas().pages(), pages);
}

TEST_F(Shell, ThreeBuildingsAreShownOnce) {
  answer("getMilitaryOpenInfo", Json::array({0, ""}));     // without an answer the counsellor is shown as well
  answer("getGuide2Step", Json::array({1, Json::array({Json::map({{"gtype", 1}, {"step", 1}})})}));
  std::string buildings;
  session().on(EventName::INVOKE_NOT_TASK_GUIDE, [&](const Json& guide) { buildings += guide["lpParam"].text() + " "; });
  enterCity();
  EXPECT_EQ(buildings, "19 20 ");
}

}  // namespace
