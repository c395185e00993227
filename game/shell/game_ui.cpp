#include "game/shell/game_ui.h"

#include <malloc.h>

#include "engine/animation.h"
#include "engine/director.h"
#include "engine/host/audio.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/config/spot.h"
#include "game/core/flow.h"
#include "game/core/game_state.h"
#include "game/core/marks.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/session_loading.h"
#include "game/shell/loading.h"
#include "game/shell/texture_manager.h"
#include "game/ui/chat_text.h"
#include "game/ui/hold.h"
#include "game/ui/question.h"
#include "game/ui/screen_fit.h"

namespace {

constexpr const char *kCityMusic = "res/sound/bg_city.mp3", *kBattleMusic = "res/sound/bg_battle.mp3";
constexpr std::pair<std::string_view, const char*> kMusic[] = {   // of other screens, and of windows as long as they are open
    {"BattleArenaMain", "res/sound/bg_arena.mp3"},
    {"capital_war_adv", "res/sound/bg_war.mp3"},
    {"MapModNext", "res/sound/bg_map.mp3"}};

struct Bar {
  Widget widget;
  std::vector<std::string_view> screens;
};
struct State {
  Scope& session;
  std::vector<Bar> bars{};
  bool visible = true;
  std::string_view music{};
};
SessionState<State> my;

void playMusic(std::string_view file) {
  if (!User::isEnabled(User::Switch::Music) || my->music == file) return;
  my->music = file;
  Audio::playMusic(file);
}

void followPlayer() {
  const std::string_view current = GameUI::getCurUIName();
  if (!current.empty() && current != "Battle") GameUI::callPlayCityMusic();   // a fight has begun its own
}

void showScreens() {
  const std::string_view current = GameUI::getCurUIName();
  if (Dialog* screen = hostOf(Host::Main).getDialogByName(current)) screen->root().show(my->visible);
  for (const auto& [widget, screens] : my->bars) widget.show(my->visible && std::ranges::count(screens, current) > 0);
}

void listen() {
  using namespace EventName;
  my->session.on(GAMEUI_SWITCH, [](const Json&) {
    my->visible = true;
    showScreens();
    followPlayer();
    my->session.after(1, [] { malloc_trim(0); });          // what the one before has held: nothing else gives memory back to the system
  });
  my->session.on(MUSIC_ENABLE, [](const Json&) {
    my->music = {};
    GameUI::callPlayCityMusic();
  });
  my->session.on(DIALOG_SHOW, [](const Json&) {
    if (DialogManager.hasFullScreenDialog()) GameUI::setAllVisible(false);
    followPlayer();
  });
  my->session.on(CASTLE_MOVED, [](const Json&) {
    DialogManager.closeAllDialog();
    GameUI::switchToMyCastle();
  });
  my->session.on(DIALOG_CLOSE, [](const Json&) {
    if (!DialogManager.hasFullScreenDialog() && !VariantMark::M_FORCE_HIDE_GAMEUI.flag()) GameUI::setAllVisible(true);
    followPlayer();
  });
}

struct Caption {
  const char* text;
  double from, to;                                         // percent
};
constexpr Caption kCaptions[] = {                          // by Loads::Step, from MODULES on
    {"初始化模块...", 40, 50},     {"加载信息栏", 51, 52},          {"初始化界面...", 53, 53},     {"初始化城市...", 54, 59},
    {"初始化世界...", 60, 65},     {"初始化工具...", 68, 68},       {"加载建造队列...", 69, 69},   {"初始化资源田...", 70, 88},
    {"加载生产队列...", 90, 90},   {"加载初始玩家数据...", 92, 92}, {"初始化玩家指南...", 95, 95}, {"初始化界面事件...", 96, 96},
    {"初始化城池状态...", 97, 97}, {"进入游戏...", 98, 98}};
static_assert(std::size(kCaptions) == Loads::ENTRY);

void makeWorld() {                                         // and its clock, which runs until the logout
  hostOf(Host::Main).prepare("MapModNext");
  my->session.every(1, [] { EventCenter::dispatchEvent(EventName::WORLD_TIME_CLICK); });
}

const Loads city{Loads::CITY, [] { hostOf(Host::Main).prepare("City"); }}, world{Loads::WORLD, makeWorld}, events{Loads::EVENTS, listen};

// Its caption stands on the screen for one update before the step runs.
Step stepOf(Loads::Step number) {
  return [number](const Fn& done) {
    const auto& [text, from, to] = kCaptions[number - Loads::MODULES];
    Loading::setText(tr(text));
    Loading::setProgress(from, to);
    my->session.after(0, [number, done] {
      const char* const name = kCaptions[number - Loads::MODULES].text;
      const double start = Time::steady();
      for (const Fn& work : Loads::of(number)) Errors::guarded(name, work, Errors::Harm::Passing);   // new data of a server must not keep him out
      Log::info("{} {:.1f} ms", name, (Time::steady() - start) * 1000);
      done();
    });
  };
}

void enter() {
  Loading::exit();                                         // first: whatever fails from here on, the player is not stuck
  setGameState(GameState::IN_GAME);
  MessageHandler::dispatchBuffer([] { return User::anti_addiction; });
  GameUI::switchUI("City");
  EventCenter::dispatchEvent(EventName::LOADING_ENTRY_CITY);
  ask(my->session, Request("getLoginReadyInfo").quiet());
  Platform::callNativeSelfFunc("onGameLoadingEnd", {User::uid});
  GameUI::changeClient();
}

void create() {
  std::vector<Step> steps;
  for (int number = Loads::MODULES; number <= Loads::ENTRY; ++number) steps.push_back(stepOf(static_cast<Loads::Step>(number)));
  steps.emplace_back([](const Fn&) { enter(); });
  play(my->session, std::move(steps));
}

}  // namespace

void GameUI::load() {
  Loading::start();
  MessageHandler::cleanBufferList();
  const Fn ready = whenAll(2, create);
  Uinfo::init(
      [](int percent, const std::string& caption) {
        if (!caption.empty()) Loading::setText(caption);
        Loading::setProgress(percent, percent);
      },
      ready);
  TextureManager::preload(ready);
}

std::string_view GameUI::getCurUIName() {
  const auto& shown = hostOf(Host::Main).order();
  return shown.empty() ? std::string_view() : shown.back()->name();
}

void GameUI::fadeTo(std::string_view name, Fn then) {
  constexpr double kShut = 0.4;                            // when they hide everything
  if (getCurUIName() == name) {
    if (then) then();
    return;
  }
  const AnimationPtr clouds = Animation::of("transitions");
  const Size window = WIN_SIZE();
  clouds->setAnchor({0.5f, 0.5f});
  clouds->setPosition({window.width / 2, window.height / 2});
  clouds->setScale(std::max(window.width / clouds->size().width, window.height / clouds->size().height));
  clouds->setOrder(ZORDER::DIALOG);
  clouds->onComplete([clouds = clouds.get()] { clouds->remove(); });
  clouds->play({}, Animation::Rounds::Once);
  director().scene()->add(clouds);
  my->session.after(kShut, [hold = holdTouches(), name = std::string(name), then = std::move(then)] {
    switchUI(name);
    if (then) then();
  });
}

void GameUI::setAllVisible(bool visible) {
  my->visible = visible;
  showScreens();
  EventCenter::dispatchEvent(EventName::GAME_UI_VISIBLE_CHANGED, Json::array({visible}));
}

void GameUI::addBar(Widget bar, std::vector<std::string_view> screens) {
  my->bars.push_back({std::move(bar), std::move(screens)});
  showScreens();
}

Widget GameUI::makeLayer(std::string_view layout, int order) {
  const NodePtr room = make(), bar = layouts::make(layout);
  room->setSize(WIN_SIZE());
  room->setPosition({0, windowDrop()});                    // like all windows
  room->setOrder(order);
  room->add(bar);
  director().scene()->add(room);
  my->session.atEnd([room] { room->remove(); });
  return Widget(bar);
}
Widget GameUI::makeBar(std::string_view layout, int order, std::vector<std::string_view> screens) {
  const Widget bar = makeLayer(layout, order);
  addBar(bar, std::move(screens));
  return bar;
}

void GameUI::callPlayCityMusic() {
  const auto place = std::ranges::find_if(kMusic, [](const auto& one) { return one.first == getCurUIName() || DialogManager.isShow(one.first); });
  playMusic(place == std::end(kMusic) ? kCityMusic : place->second);
}
void GameUI::callPlayBattleMusic() { playMusic(kBattleMusic); }

void GameUI::switchToWorldCastle(const Json& castleId, bool click) {
  const Spot spot = Spot::of(castleId);
  placeLinks().visit(spot.x, spot.y, click);
}
void GameUI::switchToMyCastle() { switchToWorldCastle(Uinfo::getCastleId()); }

void GameUI::changeClient() {
  const std::string system = Platform::getPlatformOSType();
  const int code = system == "ios" ? 0 : system == "android" ? 1 : 2;
  ask(my->session, Request("getActivityForce", code, Platform::getPlatformName(), Platform::getChannel()).quiet(), [](const Reply& reply) {
    const Json offer = reply.el(2);
    if (offer["is_open"].whole() != 1 || getSvcTime() <= offer["open_ts"].whole()) return;
    EventCenter::dispatchEvent(EventName::CLIENT_TRANSFER);
    openDialog("clentTransfer", offer);
  });
}

void GameUI::logout() { yesno(session(), {.text = runs("是否返回登录界面?"), .by = Asks::Alert}, doLogout); }
