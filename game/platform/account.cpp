// Signing in and out, and tying a guest to an account.
#include "engine/log.h"
#include "game/core/rows.h"
#include "game/net/ask.h"
#include "game/platform/native.h"
#include "game/platform/user.h"
#include "game/platform/variant.h"
#include "game/ui/managers.h"

namespace {

struct Account {
  std::string result, id, session;
  Json type{};
};

// "success|42|abc|1" gives result "success", id "42", session "abc" and type "1". In the named
// form a code decides if there is one, and only "0" is success; without a code, a userId that
// isn't empty is enough.
Account readAccount(const Json& answer) {                  // Android: "success|id|session|type". iOS: named fields
  if (answer.kind() == Json::Kind::Map) {
    const bool ok = answer["code"] ? answer["code"].text() == "0" : !answer["userId"].text().empty();
    return {ok ? "success" : "cancel", answer["userId"].text(), answer["sessionId"].text(), answer["login_type"]};
  }
  std::vector<std::string> parts = fields(answer.text());
  // A short answer such as "cancel" is padded with empty strings, so that the four indexes below
  // exist.
  parts.resize(4);
  return {parts[0], parts[1], parts[2], parts[3]};
}

void take(const Account& account) {
  Variant& now = variant();
  now.login_id = account.id;
  now.login_session = account.session;
  now.login_type = account.type;
  now.channel.clear();                                     // each account may have its own
}

// The comparison has to come before take(), which overwrites login_id. The same person signing in
// again keeps both stored ids.
void signIn(const Account& account) {
  if (account.id != variant().login_id) {                  // they named somebody else
    Platform::setServerLoginId("");
    Platform::setGameLoginId("");
  }
  take(account);
}

void forget() {
  Platform::cleanLoginSession();
  variant().login_type = -1;
}

// bind() sets binding to 1, after which showBindingAccount goes straight on to bound.
bool needsBinding() { return Platform::getLoginType().whole() == 2 && User::account.binding == 0; }

// The new identity is taken over only in the callback that gets the reply; until then the guest's
// login stays in place.
void bind(Scope& scope, const Account& account, const Fn& success, const Fn& cancel) {
  Request request("bindingAccount", account.id, account.session, account.type, Platform::getPlatformName(), Platform::getChannel(),
                  Platform::getDeviceUUID());
  request.secret().tell(Tell::Toast);
  request.store([account](const Reply& reply) {
    take(account);
    // Either id is replaced only where the reply carries one.
    if (const Json id = reply.el(2).el(2)) Platform::setServerLoginId(id.text());
    if (const Json id = reply.el(3)) Platform::setGameLoginId(id.text());
    User::account.binding = 1;
  });
  // The cancel passed in by showBindingAccount is its own repetition, so a failed request brings
  // the question back after a pause.
  request.failed([&scope, cancel] { scope.after(1, cancel); });
  ask(scope, request, [success](const Reply&) {
    tell(Tell::Toast, runs("绑定账号成功"));
    success();
  });
}

}  // namespace

void signedIn(const Json& answer) {
  // The callback is taken out before it runs: it serves one answer, and if it starts another
  // login, the one stored by that login isn't wiped.
  const auto then = std::exchange(variant().onLogin, nullptr);
  const Account account = readAccount(answer);
  const bool ok = account.result == "success";
  if (ok) signIn(account);
  if (then) then(ok);
}

void Platform::doLogin(Scope& scope, OnLogin then) {
  Log::info("platform login");
  // Stored before the host is asked, because on the desktop native() may call signedIn before it
  // returns. A later login replaces a callback that still waits.
  variant().onLogin = scope.guard(std::move(then));
  if (ownForm())
    DialogManager.showDialog("LoginAccount", true);
  else
    native("doLogin", {}, signedIn);
}

// The old login is forgotten at once, whatever the host answers. Without an own form, the host's
// answer to the logout starts the next login.
void Platform::doLogout(Scope& scope, OnLogin then) {
  forget();
  if (ownForm())
    variant().onLogin = scope.guard(std::move(then));      // for the form that switchAccount opens
  else
    native("doLogout", {}, scope.guard([&scope, then = std::move(then)](const Json&) { doLogin(scope, then); }));
}

void Platform::switchAccount() {
  if (ownForm()) DialogManager.showDialog("LoginAccount");
}

void Platform::accountEntered(const std::string& name, const std::string& password) {
  const bool ok = !name.empty() && !password.empty();
  // The form's name and password go into the fields that hold id and session elsewhere;
  // getLoginName and getLoginPassword read them back from there.
  if (ok) signIn({"success", name, password, 1});
  if (const auto then = variant().onLogin) then(ok);       // stays: the form may be tried again
}

bool Platform::hasLogin() { return !variant().login_id.empty() && !variant().login_session.empty(); }
std::string Platform::getLoginName() { return variant().login_id; }
std::string Platform::getLoginPassword() { return variant().login_session; }
Json Platform::getLoginType() { return variant().login_type; }
// The login type is left as it is; forget() resets that as well.
void Platform::cleanLoginSession() {
  variant().login_id.clear();
  variant().login_session.clear();
}

void Platform::doGuestRegist() {
  if (onDesktop())
    tell(Tell::Toast, runs("local 类型的服务器不支持账号绑定"));
  else
    native("doGuestRegist");
}

void Platform::showBindingAccount(Scope& scope, bool atLogin, Fn bound, Fn success, Fn closed) {
  // Nothing to bind: the caller goes on at once, without a question. A new user at login isn't
  // asked either, but ends in closed.
  if (!needsBinding()) return bound();
  if (atLogin && User::account.isNewUser) return closed();
  const Fn again = [&scope, atLogin, bound, success, closed] { showBindingAccount(scope, atLogin, bound, success, closed); };
  const auto chosen = [&scope, success, again](const Json& answer) {
    // The answer is read now, but acted on in a later turn, since on the desktop it can arrive
    // while native() is still running.
    scope.after(0, [&scope, success, again, account = readAccount(answer)] {
      if (account.result == "success") bind(scope, account, success, again);
      if (account.result == "cancel") again();
    });
  };
  yesno(
      scope,
      {.title = tr("绑定账号"),
       .text = runs("账号尚未绑定！如更换手机、升级系统、卸载游戏将有可能导致账号丢失,建议绑定账号"),
       .yes = "绑定账号",
       .no = "取消",
       .by = Asks::Alert},
      [&scope, chosen] { native("bindingAccount", {}, scope.guard(chosen)); }, closed, closed);
}
