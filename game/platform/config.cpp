/*
 * Builds the addresses of the web back-end and reads the switches that the host or the environment
 * sets. An address starts from client(), which describes the build, gains the fields of its own
 * question, and is joined to a server and a path by address(). The server is the one chosen in the
 * store, else the host's, else the environment's or a built-in one. Most of the questions share a
 * path and are told apart by their "func" field.
 */
#include "game/platform/config.h"

#include <cstdlib>

#include "engine/data/http.h"
#include "engine/data/store.h"
#include "engine/host/system.h"
#include "game/core/rows.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"

namespace {

constexpr const char *kUpdate = "/gamemain/update.php", *kServers = "/gamemain/server_list.php";

// Of a build without a host; the environment has another one.
std::string setting(const char* name, const char* usual) {
  const char* const value = std::getenv(name);
  // A variable that is set but empty counts as not set.
  return value && *value ? value : usual;
}

using Fields = std::initializer_list<std::pair<std::string_view, Json>>;

Json client(const char* function) {
  return Json::map({{"func", function},
                    {"platform", Platform::getPlatformName()},
                    {"channel", Platform::getChannel()},
                    {"ver", VersionManager::getVersion()},
                    {"installedVersion", VersionManager::getOriginVersion()}});
}

void add(Json& query, Fields more) {
  for (const auto& [name, value] : more) query.set(name, value);
}

void addLocal(Json& query) {
  if (Platform::getPlatformName() == "local" || Config::GAME_SERVERLIST_MODE == 1)
    query.set("isLocal", setting("KELVORA_LOCAL_MODE", "qoxu318pwmda"));
}

// The paths begin with a slash, so the server is expected without one at its end.
std::string address(const std::string& server, const char* path, const Json& query) { return server + path + "?" + Http::form(query); }

std::string updateAddress(const char* function, bool isTest) {
  Json query = client(function);
  add(query, {{"platformOS", Platform::getPlatformOSType()}, {"langs", LangManager::getBaseLangsToString()}});
  if (isTest) query.set("hotUpdateTest", 1);
  addLocal(query);
  return address(Config::getMainServer(), kUpdate, query);
}

// The caller's own fields go in before language and system. The language is the one shown now, not
// one chosen for the next start.
Json serversQuery(const char* function, Fields own = {}) {
  Json query = client(function);
  query.set("recsid", 0);
  add(query, own);
  add(query, {{"lang", LangManager::getShownLang()}, {"platformOS", Platform::getPlatformOSType()}});
  return query;
}

}  // namespace

void Config::init() {
  IGNORE_ERROR = Platform::callNativeSelfFunc("getDebugIgnoreError").whole() == 1;
  // This switch starts out true, so any answer of the host other than 1 turns it off.
  TD_LOG_OPEN = Platform::callNativeSelfFunc("isTDLogOpen").whole() == 1;
}

std::string Config::getGameName() { return Platform::callNativeSelfFunc("getGameName").text(); }

std::string Config::getOriginMainServer() {
  const std::string server = Platform::callNativeSelfFunc("getMainServer").text();
  return server.empty() ? setting("KELVORA_MAIN_SERVER", "http://127.0.0.1:8600") : server;
}

std::string Config::getMainServer() {
  // An empty entry in the store means that no other server was chosen.
  const std::string chosen = store().get("main_server_url");
  return chosen.empty() ? getOriginMainServer() : chosen;
}

std::string Config::getUpdateUrl(bool isTest) { return updateAddress("update", isTest); }
std::string Config::getPackageUpdateTestUrl(bool isTest) { return updateAddress("pkgupdtest", isTest); }

std::string Config::getServerListUrl(bool recommend) {
  Json query = serversQuery("serverlist");
  addLocal(query);
  if (recommend) query.set("reco", 1);
  // The last server is named only if one was stored; otherwise the field is left out.
  if (const std::string last = store().get("server_id4"); !last.empty()) query.set("lastLogin", last);
  return address(getMainServer(), kServers, query);
}

std::string Config::getServerNoticeUrl(int64_t sid) {
  Json query = serversQuery("servernews", {{"sid", sid}});
  addLocal(query);
  return address(getMainServer(), kServers, query);
}

std::string Config::getTopNoticeUrl() {
  Json query = serversQuery("topnews");
  addLocal(query);
  return address(getMainServer(), kServers, query);
}

std::string Config::getChangeMainServerUrl(std::string_view field) {
  Json query = serversQuery("chmain");
  query.set("field", field);
  // Asks the host's own server, so a server chosen earlier in the store doesn't decide where this
  // question goes.
  return address(getOriginMainServer(), kServers, query);
}

std::string Config::getErrorUrl() { return getMainServer() + "/gameerror/errorLogger.php"; }

std::string Config::getOffersUrl() { return webAddress(setting("KELVORA_OFFERS", "")); }

// Empty input is refused before anything is compared.
bool Config::isConsoleWord(std::string_view typed) { return !typed.empty() && typed == setting("KELVORA_CHAT_CONSOLE", ""); }

std::string Config::getPatchKey(std::string_view uidKey) {
  std::string key = setting("KELVORA_PATCH_KEY", "");
  // Both must hold something: the key needs a first character to replace, and the remainder below
  // can't be taken of a length of zero.
  if (key.empty() || uidKey.empty()) return key;
  size_t place = 0;
  // The parts of the version are summed: "1.4.2" gives 7. With a uidKey of 5 characters, 7 % 5 is
  // 2, so its third character replaces the first of the key, whose length stays the same.
  for (const int64_t part : numbers(VersionManager::getVersion(), '.')) place += static_cast<size_t>(part);
  key.front() = uidKey[place % uidKey.size()];
  return key;
}
