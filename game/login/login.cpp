#include "game/login/login.h"

#include <malloc.h>

#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/scheduler.h"
#include "game/config/patches.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/login/server_list.h"
#include "game/net/connect_manager.h"
#include "game/platform/command_php.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/shell/developer_tools.h"
#include "game/shell/login_background.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"
#include "game/ui/question.h"
#include "game/ui/screen_fit.h"

namespace {

// The views go first, for they use the session; the line to the server last, when nobody waits for an answer any more.
void leave() {
  EventCenter::dispatchEvent(EventName::LOGOUT);
  director().touches.drop();
  for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Main}) hostOf(host).doCleanup();
  renewSession();
  hostOf(Host::Info).closeAllDialog();                     // what he was told last; questions have ended with the session
  timers().after(0, pictures::release);                    // when the views have gone as well, with what they alone have painted
  session().after(1, [] { malloc_trim(0); });              // as after another main screen: nothing else gives memory back to the system
  ConnectManager::disconnect("user logout", true);
  User::clear();
  if (Platform::isFunctionOpen("cleanLoginSessionOnLogout")) Platform::cleanLoginSession();
  Login::entry(false);
}
const Leaves entry{leave};

}  // namespace

void Login::entry(bool isFirst) {
  CommandPhp::setUinfo(0, 0);
  setGameState(GameState::LOGIN);
  MessageManager::purgeMessages();
  DialogManager.doCleanup();                               // a login view may stand here already
  const NodePtr scene = director().scene();
  adaptLoginScene();
  showTools();
  SoundPlayer::create();
  LoginBackground::playLoop(Widget(scene));
  if (!isFirst) LoginBackground::playBgMusic();
  const std::string wrong = DBHotUpdate::updateDataBase({VersionManager::getOriginVersion(), VersionManager::getVersion()}, Config::getPatchKey());
  if (!wrong.empty())                                      // it would be so at every start
    return insist(session(), {.text = {RTE(wrong)}, .no = "修复"}, [] { director().quit(); }, [] { repair(session()); });
  User::initFromLocal();
  ServerList::get(session(), [isFirst](const Json& reply) { DialogManager.showDialog("LoginView", reply, isFirst); });
}
