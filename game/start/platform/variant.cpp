#include "game/start/platform/variant.h"

#include "game/core/server_time.h"
#include "game/start/platform/native.h"
#include "game/start/platform/outside.h"

Variant& variant() {
  static Variant one;
  return one;
}

Outside& outside() {
  static Outside one;
  return one;
}

bool ownForm() {
  const std::string name = Platform::getPlatformName();
  return onDesktop() || name == (onIos() ? "nosdk_ios" : "nosdk");
}

bool hostWants(std::string_view operation) {
  auto& known = variant().switches;
  const auto found = known.find(operation);
  return found != known.end() ? found->second : known.emplace(operation, native(operation).whole() > 0).first->second;
}

Json withPlayer(Json message) {
  const Outside::User user = outside().user();
  const Json player = outside().player();
  const Json all = Json::map({{"server_time", serverTime()},
                              {"user_create_ts", player["create_ts"].whole()},
                              {"user_name", player["uname"].text()},
                              {"user_ug", player["ugold"].whole()},
                              {"user_ulv", player ? player["ulevel"].whole() : 1},
                              {"user_vip", player["vip"].whole()},
                              {"uid", user.uid},
                              {"user_id", user.uid},
                              {"server_id", user.server},
                              {"server_name", user.serverName}});
  for (const std::string& name : all.fields()) message.set(name, all[name]);
  return message;
}

void Platform::init() {
  variant() = {};
  readAnswers();
  if (onIos()) native("initSDK", {callback(signedIn), callback([](const Json&) { hostCalls("switchAccount"); }), callback(payEnded)});
  variant().name = native("getPlatformName").text();
}

std::string Platform::getPlatformName() { return variant().name; }

std::string Platform::getChannel() {
  std::string& cached = variant().channel;
  if (cached.empty() || onIos()) cached = native("getChannel").text();
  return cached;
}
