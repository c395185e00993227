// What the SDK is told of the player, and what it shows.
#include "engine/data/files.h"
#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/platform/native.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/platform/variant.h"

namespace {

// Gives the SDK one JSON text: the login ids first, then the caller's extra fields, with
// withPlayer() applied last. On iOS it adds an account made of server and player, such as
// "7_70012".
std::string aboutPlayer(std::initializer_list<std::pair<std::string_view, Json>> more = {}) {
  Json all = Json::map({{"login_id", Platform::getLoginName()}, {"game_login_id", gameLoginId()}});
  if (onIos()) all.set("account", fmt::format("{}_{}", User::serverId(), User::uid));
  for (const auto& [name, value] : more) all.set(name, value);
  return withPlayer(all).write();
}

// Turns the host's answer into a yes or no. Only the exact text "success" counts as shared;
// "cancel" or an empty answer reports false.
auto sharing(Scope& scope, Platform::OnShared then) {
  return scope.guard([then = std::move(then)](const Json& answer) { then(answer.text() == "success"); });
}

}  // namespace

// An empty profile, as before the game is loaded, keeps the SDK from being told. The level for the
// statistics is outside that condition, so it doesn't depend on whether the SDK wants player data.
void Platform::doSubmitGameInfo() {
  const Profile player = User::profile();
  if (player && hostWants("isNeedSubmitUinfo"))
    native("doSubmitUserInfo", {aboutPlayer({{"uname", player.name()}, {"ulevel", player.level()}, {"create_ts", player.created()}})});
  TalkingData::setLevel(player.level());
}

void Platform::doSubmitUserInfoCreateRole() {
  if (hostWants("isNeedSubUinfoCreateRole")) native("doSubmitUserInfoCreateRole", {aboutPlayer()});
}

void Platform::trackPlayerLevelUp(int level) { native("trackPlayerLevelUp", {level}); }
bool Platform::needShowUserCenter() { return hostWants("isNeedShowUserCenter"); }
void Platform::showUserCenter() {
  if (needShowUserCenter()) native("showUserCenter");
}
void Platform::openNaverCafe() { native("openNaverCafe", {User::uid}); }
void Platform::showPrivacy(Privacy page) { native("showPrivacy", {page}); }

void Platform::shareLinkUrl(Scope& scope, OnShared then, const std::string& link, const std::string& title) {
  native("shareLinkUrl",
         {link.empty() ? Config::getMainServer() + "/gamemain/facebook_share.png" : link, title.empty() ? tr("这个游戏值得一玩！") : title},
         sharing(scope, std::move(then)));
}

// The Android signature has no &, so only the iOS call names a callback; don't build a step that
// must happen on the callback alone.
void Platform::shareLocalPicture(Scope& scope, const std::string& file, OnShared then) {
  native("shareLocalPicture", {file}, sharing(scope, std::move(then)));
}

// Needs a running scene, since the pointer to it is dereferenced unchecked. The wall clock, cut to
// a whole number, keeps file names apart, and sharing starts only once the file has been saved.
void Platform::shareScreenShots() {
  const std::string file = Files::writable(fmt::format("screenshots_{}.png", static_cast<int64_t>(Time::wall())));
  if (savePng(pictureOf(*director().scene()), file)) shareLocalPicture(session(), file, [](bool) {});
}

void Platform::inviteFriend(Scope& scope, OnShared then) { native("inviteFriend", {}, sharing(scope, std::move(then))); }

// The event must be the name of a row in operations(), and the arguments must follow the order of
// its signature.
void TalkingData::doLogger(std::string_view event, std::initializer_list<Json> arguments) {
  if (Config::TD_LOG_OPEN) native(event, arguments);
}
