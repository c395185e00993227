#include "server/accounts.h"

#include <fmt/format.h>
#include <sodium.h>

#include "engine/data/files.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/wars.h"
#include "server/commands/world/lands.h"
#include "server/game_time.h"
#include "server/heroes.h"
#include "server/password.h"
#include "server/people.h"

namespace server {
namespace {

constexpr int64_t kFirstNew = 10000;                       // below are the sample players and the made-up ones
constexpr int kBranches = 2;
constexpr int64_t kLatest = 253402300799;                  // the end of the year 9999: no calendar goes much further
constexpr const char* kFights = "fights";                  // most of a lord's record, though few change: each is kept as a record of its own

std::string secret() {
  std::array<unsigned char, 16> bytes;
  randombytes_buf(bytes.data(), bytes.size());
  std::string text(2 * bytes.size() + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), bytes.data(), bytes.size());
  text.pop_back();
  return text;
}

int stateOf(const Player& player) { return player.profile().state(); }   // 0: he has no role yet

Json summaryOf(const Player& player) {
  const Json record = player.data("getPlayerInfo");
  Json summary = Json::map({{"uid", player.uid}, {"last_ts", player.now() - 3600}, {"ban", 0}, {"ban_ts", 0}, {"inner_map_open", 0}});
  for (const char* field : {"uname", "ulevel", "uphoto", "ustate", "vip", "uoffice_lv"}) summary.set(field, record[field]);
  return summary;
}

std::string fightsOf(int64_t uid) { return fmt::format("{}/{}", kFights, uid); }

Json takeFights(Json& record) {
  Json changes = record["changes"], all = Json::map();
  for (const Json& fight : changes[kFights]) all.set(fight["number"].text(), fight);
  changes.remove(kFights);
  record.set("changes", changes);
  return all;
}
Json withFights(Json record, const Json& fights) {
  Json changes = record["changes"], all = Json::array();
  for (const Json& fight : fights)
    if (fight) all.add(fight);                             // else it has been forgotten
  if (all.size() == 0) return record;                      // older games kept them in the record
  changes.set(kFights, all);
  record.set("changes", changes);
  return record;
}

}  // namespace

Accounts::Accounts(std::function<std::string(int branch)> where, std::string_view keptIn) : address(std::move(where)), file(keptIn) {
  const Json all = Json::parse(Files::read("server/accounts.json").value_or(""));
  if (!all) throw std::runtime_error("server/accounts.json is no list of accounts");
  for (const std::string& name : all.fields()) {
    const Json rows = all[name];
    for (const Json& row : rows) {
      const int64_t uid = row["uid"].whole();
      accounts[name].roles.push_back(uid);
      roles[uid] = {row["kind"].text(), row["branch"].as<int>(), row["merge"].as<int>(), row["name"].text()};
    }
  }
  const Json kept = file.read();
  beginTime(std::clamp<int64_t>(kept["time"].whole(), 0, kLatest));
  load(kept);
  everybody = std::make_unique<Player>(0, "everybody", kept["everybody"]);
  everybody->there = [this] { return comers(); };
  followDays(*everybody);
}

void Accounts::load(const Json& kept) {
  const Json names = kept["accounts"], players = kept["roles"];
  for (const std::string& number : players.fields()) {
    const Json row = players[number];
    const int64_t uid = Json(number).whole();
    if (uid <= 0 || uid > std::numeric_limits<int>::max() / 1000) continue;                // no number that we have given
    Role& one = roles[uid];
    if (one.kind.empty()) one = {row["kind"] ? row["kind"].text() : "new", std::clamp(row["branch"].as<int>(), 1, kBranches)};
    one.kept = withFights(row, kept[fightsOf(uid)]);
  }
  for (const std::string& name : names.fields()) {
    const Json row = names[name];
    Account& account = accounts[name];
    account.password = row["password"].text();
    if (row["server"]) account.server = row["server"].text();
    if (const int64_t uid = row["uid"].whole(); uid >= kFirstNew && roles.contains(uid)) account.roles = {uid};
  }
}

bool Accounts::save() {
  Json names = Json::map(), players = Json::map(), all = Json::map();
  for (const auto& [name, one] : accounts) {
    const int64_t uid = one.roles.empty() || !hasCome(one.roles[0]) ? 0 : one.roles[0];    // his number goes to the next who comes
    if (uid >= kFirstNew || !one.password.empty()) names.set(name, Json::map({{"uid", uid}, {"password", one.password}, {"server", one.server}}));
  }
  for (auto& [uid, one] : roles) {
    if (one.player) one.kept = one.player->kept();
    if (!one.kept) continue;
    one.kept.set("kind", one.kind);
    one.kept.set("branch", one.branch);
    Json record = one.kept;
    all.set(fightsOf(uid), takeFights(record));
    players.set(std::to_string(uid), record);
  }
  constexpr int64_t kNow = 600;                            // each new time is a new file
  all.set("time", gameTime() / kNow * kNow);
  all.set("accounts", names);
  all.set("roles", players);
  all.set("everybody", everybody->kept());
  return file.write(all);
}

Accounts::Role& Accounts::role(int64_t uid) {
  Role& one = roles[uid];
  if (one.player) return one;
  one.player = std::make_shared<Player>(uid, one.kind, one.kept);
  if (!one.name.empty() && !one.kept) one.player->set("getPlayerInfo", "uname", one.name);
  if (one.merge) one.player->world.set("merged", one.merge);      // so he may choose his state anew
  one.player->everybody = everybody.get();
  followDays(*one.player);
  settleApart(*one.player);
  if (!one.kept) joinWars(*one.player);
  workOff();                                               // what he has missed, before his client asks for anything
  followCalendar(*one.player);
  followUnrest(*one.player);
  followPower(*one.player);
  if (!one.kept && one.kind == "new") one.player->set("getPlayerInfo", "uname", inventedName(*one.player));   // until he chooses one
  return one;
}

std::vector<Player*> Accounts::comers() {
  std::vector<Player*> all;
  for (const auto& [uid, one] : roles)
    if (one.player || one.kept) all.push_back((one.player ? one : role(uid)).player.get());
  return all;
}

bool Accounts::workOff(double seconds) {
  std::vector<Player*> all = comers();
  if (std::exchange(worksOff, true)) return false;         // somebody is needed for what happens just now: his turn comes
  all.insert(all.begin(), everybody.get());
  const std::set<Player*> worked = server::workOff(all, seconds);
  worksOff = false;
  for (Player* const each : worked)
    if (each != everybody.get()) followTasks(*each);
  return !worked.empty();
}

bool Accounts::isBehind() {
  std::vector<Player*> all = comers();
  all.push_back(everybody.get());
  return isDue(all);
}

bool Accounts::hasCome(int64_t uid) const {
  const Role& one = roles.at(uid);
  return one.kind != "new" || one.player || one.kept;
}
int Accounts::stateOfRole(int64_t uid) { return hasCome(uid) ? stateOf(*role(uid).player) : 0; }

const std::vector<int64_t>& Accounts::rolesOf(const std::string& name) {
  std::vector<int64_t>& uids = accounts[name].roles;
  if (uids.empty()) {
    uids.push_back(std::max(kFirstNew, roles.rbegin()->first + 1));
    roles[uids[0]].kind = "new";
  }
  return uids;
}

bool Accounts::isHis(const Visit& visit) const {
  const auto own = accounts.find(visit.name);
  return own == accounts.end() || own->second.password.empty() || opens(own->second.password, visit.password);
}

Json Accounts::login(const Visit& visit) {
  if (!isHis(visit)) return refuse("密码错误");
  Account& account = accounts[visit.name];
  if (!visit.password.empty() && account.password.empty()) account.password = sealed(visit.password);
  if (Json(visit.server).whole() > 0) account.server = visit.server;
  const std::vector<int64_t>& own = rolesOf(visit.name);
  const auto branchOf = [&](int64_t uid) { return roles[uid].branch; };
  const auto record = [&](int64_t uid, const Json& places) {
    return Json::map({{"uid", uid}, {"address", places}, {"binding", 1}, {"ustate", stateOfRole(uid)}, {"sid", branchOf(uid)}, {"banTs", 0}});
  };
  const auto place = [&](int branch, const char* states) { return Json::map({{"address", address(branch)}, {"ustates", states}}); };
  Json records = Json::array();
  const bool together = std::ranges::all_of(own, [&](int64_t uid) { return branchOf(uid) == branchOf(own[0]); });
  if (stateOfRole(own[0]) == 0)
    records.add(record(own[0], Json::array({place(1, "12"), place(2, "3")})));
  else if (together)
    records.add(record(own[0], Json::array({place(branchOf(own[0]), "123")})));
  else
    for (const int64_t uid : own) records.add(record(uid, address(branchOf(uid))));
  const std::string code = secret();
  codes[code] = visit.name;
  return ok(Json::array({Json::map({{"sincode", code}, {"centerUser", records}}), "", 0}));
}

Json Accounts::rolesByServer(const Visit& visit) {
  if (!isHis(visit)) return refuse("密码错误");
  Json all = Json::map();
  const auto own = accounts.find(visit.name);
  if (own == accounts.end() || own->second.roles.empty()) return ok(all);
  const int64_t uid = own->second.roles[0];
  if (stateOfRole(uid)) all.set(own->second.server, summaryOf(*role(uid).player));
  return ok(all);
}

Json Accounts::summaries(const std::string& uids) {
  Json all = Json::array();
  for (const int64_t uid : numbers(uids))
    if (roles.contains(uid) && hasCome(uid)) all.add(summaryOf(*role(uid).player));
  return ok(all);
}

Accounts::Entry Accounts::entryFor(const Role& role, Json choice) {
  const std::string key = secret();
  const Json record = Json::array({0, role.player->uid, key, stateOf(*role.player) == 0, 1, "", role.merge});
  return {Json::array({1, record, Json::array(), std::move(choice)}), role.player, key};
}

Accounts::Entry Accounts::enter(const std::string& code, int64_t uid, int branch) {
  const auto account = codes.find(code);
  const std::vector<int64_t> own = account == codes.end() ? std::vector<int64_t>() : rolesOf(account->second);
  if (!std::ranges::count(own, uid)) return {refuse("登录已过期，请重新登录")};
  if (stateOfRole(uid) == 0) roles[uid].branch = branch;
  Json here = Json::array();
  for (const int64_t each : own)
    if (roles[each].branch == branch) here.add(summaryOf(*role(each).player));
  return entryFor(role(uid), here);
}

Accounts::Entry Accounts::choose(int64_t from, int64_t uid) {
  const bool isOwn = std::ranges::any_of(
      accounts, [&](const auto& one) { return std::ranges::count(one.second.roles, from) && std::ranges::count(one.second.roles, uid); });
  return isOwn ? entryFor(role(uid), Json::array()) : Entry{refuse("没有这个角色")};
}

}  // namespace server
