// The customer service, the rating, the exit, and what the host calls by name.
#include "engine/data/http.h"
#include "engine/data/store.h"
#include "engine/director.h"
#include "engine/log.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/config.h"
#include "game/platform/lang_manager.h"
#include "game/platform/native.h"
#include "game/platform/user.h"
#include "game/platform/variant.h"
#include "game/platform/version_manager.h"

namespace {

void sendRating(int answer) { ask(session(), Request("logUserAppRate", answer).quiet()); }

// "yes" stores "2", which makes rateApp() return early from then on. "feedback" opens the
// adviser's page and stores nothing, so the player can be asked again. Any other answer is neither
// stored nor sent.
void rated(const Json& answer) {
  if (answer.text() == "yes") {
    store().set("rateApp", "2");
    tell(Tell::Window, runs("欢迎反馈其他意见或建议给我们:)|\n|-点击左上角主公头像->反馈|\n|-或进入内城点击帮助"));
    sendRating(11);
  }
  if (answer.text() == "feedback") {
    Platform::openHelpAdviceUrl(Platform::Asking::Adviser);
    sendRating(12);
  }
}

void askExitApplication() {
  yesno(session(), {.title = tr("提示"), .text = runs("确定结束游戏吗？"), .by = Asks::Alert}, [] { director().quit(); });
}

// With uid 0 nobody is in the game and there is nothing to log out of, but the saved login may
// still have to go. It is dropped only where the SDK asks for a new login.
void accountSwitched() {                                   // in the SDK, behind the game's back
  if (User::uid != 0) doLogout();
  if (hostWants("isExitNeedRelogin")) Platform::cleanLoginSession();
}

}  // namespace

// A guest is sent with server and player 0 and an empty profile, so nothing of a former player
// gets into the address. The device id carries a prefix for the system: 0 for iOS, 1 for Android,
// 2 for a desktop, so "12345" on a desktop becomes "2_12345".
void Platform::openHelpAdviceUrl(Asking who) {
  const bool isGuest = who == Asking::Guest;
  const Profile player = isGuest ? Profile() : User::profile();
  const char* const device = onDesktop() ? "2_" : onIos() ? "0_" : "1_";
  const Json query = Json::map({{"pid", "game"},
                                {"pltid", 0},
                                {"sid", isGuest ? 0 : User::serverId()},
                                {"uid", isGuest ? 0 : User::uid},
                                {"uname", player.name()},
                                {"uversion", VersionManager::getVersion()},
                                {"uphone", onDesktop() ? "win32" : getPlatformOSType()},
                                {"ulv", player.level()},
                                {"uvip", player.vip()},
                                {"platform", getPlatformName()},
                                {"ustate", player.state()},
                                {"deviceID", device + getDeviceUUID()},
                                {"lang", LangManager::getShownLang()}});
  openUrlInApp(Config::getMainServer() + "/vorn_kefu/client/main.php?" + (who == Asking::Adviser ? "type=7&" : "") + Http::form(query));
}

void Platform::rateApp() {
  if (!isFunctionOpen("rateApp") || store().get("rateApp") == "2") return;
  native("rateApp",
         {tr("你真厉害"), tr("如果玩得开心，请给我们一点鼓励，如果不开心，请告诉我们为什么，谢谢你。O(∩_∩)O~"), tr("以后再说"), tr("五星好评"),
          tr("不爽吐槽")},
         rated);
}

// Where the SDK has its own exit dialog, the game shows none, or the player would be asked twice.
// Its callback quits whatever the answer holds.
void Platform::doExitGame() {
  if (hostWants("isNeedPlatformExit"))
    native("doExitGame", {}, [](const Json&) { director().quit(); });
  else
    askExitApplication();
}

// Hooks are matched by their exact text. An unknown one is only logged, so a host that calls more
// than the client knows does no harm.
void hostCalls(std::string_view hook) {
  if (hook == "switchAccount") return accountSwitched();
  if (hook == "askExitApplication") return askExitApplication();
  if (hook == "shareScreenShots") return Platform::shareScreenShots();
  if (hook == "onNaverCafeJoined") return ask(session(), Request("onNaverCafeJoined").tell(Tell::Silent));
  Log::info("the host calls {}", hook);
}
