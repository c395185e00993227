#include "game/start/start.h"

#include "engine/director.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "game/config/screen.h"
#include "game/core/flow.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/login/language.h"
#include "game/platform/platform.h"
#include "game/shell/game_ui.h"
#include "game/shell/login_background.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

void applicationOnActive() {
  Log::line("application on active");
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE, Json::map({{"realActive", true}}));
}

void applicationOnDeactive() {
  Log::line("application on deactive");
  EventCenter::dispatchEvent(EventName::PROCESS_DEACTIVE);
}

void backKeyPressed() {
  const std::string_view state = getGameState();
  if (state == GameState::INIT || state == GameState::CHECK_LANG) return;
  const bool choosesState = DialogManager.isShow("NewAccount");   // perhaps with the wrong account
  if (state == GameState::IN_GAME || state == GameState::LOADING || choosesState) return GameUI::logout();
  Platform::doExitGame();
}
void escapePressed() {                                     // of a keyboard: one step back, as long as there is one
  if (!leaveTopDialog()) backKeyPressed();
}

}  // namespace

void startClient() {
  setGameState(GameState::INIT);
  hostEvents().active = applicationOnActive;
  hostEvents().inactive = applicationOnDeactive;
  hostEvents().backKey = backKeyPressed;
  hostEvents().escape = escapePressed;
  const NodePtr scene = make();
  scene->setSize(WIN_SIZE());
  director().run(scene);
  adaptLoginScene();
  session().after(0, [] {
    play(session(), {checkLang, playSplash,
                     [](Fn done) {
                       LoginBackground::playBgMusic();
                       LoginBackground::playStart(std::move(done));
                     },
                     [](Fn) { openDialog("VersionManager"); }});
  });
}
