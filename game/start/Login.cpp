#include "game/start/Login.h"

#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/layout.h"
#include "game/config/screen.h"
#include "game/core/VersionManager.h"
#include "game/core/game_state.h"
#include "game/core/texts.h"
#include "game/start/LoginBackground.h"
#include "game/ui/screen_fit.h"

// Stands in for the login screen.
void Login::entry(bool) {
  setGameState(GameState::LOGIN);
  const NodePtr scene = director().scene();
  adaptLoginScene();
  LoginBackground::playLoop(Widget(scene));
  const NodePtr view = layouts::make("login_to_come");
  view->setSize(scene->size());
  scene->add(view);
  Widget(view)["lbl_ver"].text("V " + VersionManager::getVersion());
}

static const NamedScreen screen{"login", [] {
  director().run(make());
  director().scene()->setSize(WIN_SIZE());
  Login::entry(true);
}};
