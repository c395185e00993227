// The platform's questions to the device: what it is, what it opens, copies and keeps.
#include "engine/host/system.h"
#include "engine/log.h"
#include "game/core/session.h"
#include "game/platform/native.h"
#include "game/platform/operations.h"
#include "game/platform/platform.h"
#include "game/ui/question.h"

namespace {

// Without a browser he can look at it elsewhere. That there is none may take a while to find out.
void follow(const Opening& opening, const std::string& address, int looks) {
  constexpr double kLook = 0.2;
  const std::optional<bool> opened = opening();
  // No value means that it isn't known yet. With looks left that leads to another look; with none
  // left it counts as opened, and the player hears nothing.
  if (opened.value_or(looks == 0)) return;
  // The lambda copies opening and address, because the references end with this call.
  if (!opened) return session().after(kLook, [=] { follow(opening, address, looks - 1); });
  machine().setClipboard(address);
  // The window shows the address up to its "?", while the clipboard has all of it. Without a "?",
  // find gives npos and substr returns the whole.
  tell(Tell::Window, runs("无法打开浏览器。网址已复制，请在浏览器中粘贴访问：\n{1}", {}, {address.substr(0, address.find('?'))}));
}
void browse(const std::string& address) {
  // 50 looks, 0.2 seconds apart, are about 10 seconds of waiting.
  constexpr int kLooks = 50;
  follow(machine().open(address), address, kLooks);
}

}  // namespace

// The desktop's switches stand here, since there is no host to ask.
bool Platform::isFunctionOpen(std::string_view name) {
  // An answer supplied for "isFunctionOpen" on the desktop takes precedence over these two names.
  if (onDesktop() && !machine().operations.contains("isFunctionOpen")) return name == "vorn_flash" || name == "chargeDiscount";
  return native("isFunctionOpen", {name}).whole() == 1;
}

Json Platform::callNativeSelfFunc(std::string_view operation, std::initializer_list<Json> arguments) {
  // native() throws for a name outside the table, so other names go directly to the machine.
  const bool isKnown = std::ranges::count(operations(), operation, &Operation::name) > 0;
  const Json answer = isKnown ? native(operation, arguments) : machine().ask(operation, Json::array(arguments));
  // This gives callers one form to deal with: readLangMap, for one, decodes the text of the list.
  return answer.size() > 0 ? Json(answer.write()) : answer;   // a setting may hold the list itself, hosts answer with its text
}

std::string Platform::getPlatformOSType() { return onDesktop() ? "local" : machine().kind; }
// These go through native(): the desktop gets a supplied answer or the table's own, and an
// operation without a text for the phone's system gives an empty Json.
int Platform::getNetState() { return native("getNetState").as<int>(); }
int Platform::getTotalRamSize() { return onDesktop() ? machine().memory : native("getTotalRamSize").as<int>(); }
int Platform::isSimulator() { return native("isSimulator").as<int>(); }
std::string Platform::getDeviceUUID() { return native("getDeviceUUID").text(); }
std::string Platform::getDeviceIMEI() { return native("getDeviceIMEI").text(); }
std::string Platform::getDeviceIdfa() { return native("getDeviceIdfa").text(); }
std::string Platform::getDeviceModelName() { return native("getDeviceModelName").text(); }
std::string Platform::getPackageName() { return native("getPackageName").text(); }
std::string Platform::getPlayerArea() { return native("getPlayerArea").text(); }
std::string Platform::getTdid() { return native("getTdid").text(); }
// The switch is asked first; on a desktop without supplied answers it is off, and the result is
// "".
std::string Platform::getDataEyeUid() { return isFunctionOpen("dataEye") ? native("getDataEyeUid").text() : ""; }
std::pair<int, std::string> Platform::getNotificationDeviceId() {
  // The number tells the kind of device: 0 for iOS, 1 for Android, 2 for the desktop.
  return {onDesktop() ? 2 : onIos() ? 0 : 1, native("getNotificationDeviceId").text()};
}

void Platform::openUrl(const std::string& address) {
  if (onDesktop())
    browse(address);
  else
    native("openUrl", {address});
}

void Platform::openUrlInApp(const std::string& address) {
  if (onDesktop())
    browse(address);
  else
    native("openUrlInApp", {address});
}

void Platform::openPlatformStoreUrl() { native("openPlatformStoreUrl"); }

void Platform::getClipText(Scope& scope, std::function<void(const std::string&)> then) {
  // On the desktop the callback runs before this returns, elsewhere when the host answers, so
  // callers can't count on either order.
  if (onDesktop()) return then(machine().clipboard());
  native("getClipText", {}, scope.guard([then = std::move(then)](const Json& text) { then(text.text()); }));
}

void Platform::startNewVersionUpdate(Scope& scope, const std::string& address, bool force, const std::string& text, Fn started) {
  // On the desktop started runs only if the operation yields a value, and then before native()
  // returns.
  native("startNewVersionUpdate", {address, force ? 1 : 0, text}, scope.guard([started = std::move(started)](const Json&) { started(); }));
}
