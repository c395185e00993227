/*
 * Keeps the one record of what the host has said about this build, and answers from it.
 * Platform::init() empties the record, then reads the host's answers and the platform name into
 * it; the name is empty until that is done, and ownForm() builds on it. Switches and the channel
 * are asked for later, when first needed.
 */
#include "game/platform/variant.h"

#include "game/core/server_time.h"
#include "game/platform/native.h"
#include "game/platform/user.h"

Variant& variant() {
  static Variant one;
  return one;
}

bool ownForm() {
  const std::string name = Platform::getPlatformName();
  return onDesktop() || name == (onIos() ? "nosdk_ios" : "nosdk");
}

bool hostWants(std::string_view operation) {
  auto& known = variant().switches;
  // Only a miss asks the host. A refusal is stored as well, so an answer of 0 gives false without
  // a second call until init() clears the map.
  const auto found = known.find(operation);
  return found != known.end() ? found->second : known.emplace(operation, native(operation).whole() > 0).first->second;
}

Json withPlayer(Json message) {
  const Profile player = User::profile();
  const Json all = Json::map({{"server_time", getSvcTime()},
                              {"user_create_ts", player.created()},
                              {"user_name", player.name()},
                              {"user_ug", player.gold()},
                              {"user_ulv", player ? player.level() : 1},
                              {"user_vip", player.vip()},
                              {"uid", User::uid},
                              {"user_id", User::uid},
                              {"server_id", User::serverId()},
                              {"server_name", User::serverName()}});
  // The player's fields replace those of the same name in the message.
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
  // An empty answer isn't held, so the next call asks again; on iOS each call does.
  if (cached.empty() || onIos()) cached = native("getChannel").text();
  return cached;
}
