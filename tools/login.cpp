/*
 * Plays the player's part on the way into the game: shows the login dialog with its list of
 * servers, presses buttons, and makes sample arguments for dialogs. Data that a server would send
 * passes through heard(), which puts it into the client's current language. A tap needs its dialog
 * to be shown already.
 */
#include "tools/login.h"

#include "engine/data/files.h"
#include "engine/director.h"
#include "game/login/servers.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/shell/login_background.h"
#include "game/ui/managers.h"
#include "server/language.h"

namespace {
// speak() gets a written array, so the value is wrapped into one and taken out again as element 1.
Json heard(const Json& value) { return Json::parse(server::Language(LangManager::getCurrentLang()).speak(Json::array({value}).write())).el(1); }
}  // namespace

Args sampleOf(const std::string& dialog) {
  const Args sample(DialogList::spec(dialog)->sample);
  std::vector<Arg> all;
  // Arguments count from 1. Calls go over as they are; only data is translated.
  for (int number = 1; number <= sample.size(); ++number)
    all.push_back(sample.calls(number) ? Arg(sample.call(number)) : Arg(heard(sample.el(number))));
  return Args(all);
}

void showLogin(const std::string& mainServer, const std::string& account) {
  constexpr int kServer = 1001;
  Json list = heard(Json::parse(Files::read("server/web/server_list.json").value_or("")));
  list.set("mainServer", mainServer);
  rememberServer(kServer);
  LoginBackground::showAlone();
  Platform::accountEntered(account, "password");
  DialogManager.showDialog("LoginView", list, false);
}

namespace {
void tap(const char* dialog, const char* part) {
  const Widget button = DialogList::shown(dialog)->root()[part];
  const Size size = button.size();
  // The middle of the button, turned from its own coordinates into those of the world, where
  // touches are given.
  director().touches.press(1, button.node()->toWorld({size.width / 2, size.height / 2}));
  director().touches.lift(1);
}
}  // namespace

void tapLogin() { tap("LoginView", "login_button"); }
void chooseState() {
  if (DialogList::shown("NewAccount")) tap("NewAccount", "btn1");
}
