// Sworn brotherhood. Those whom the player invites come one after the other; where he is a guest, the host swears once all are there.
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char *kBrothers = "brothers", *kOath = "15009|1";
constexpr int64_t kMost = 3;
enum Tag { Members = 1651, Rewards = 1652 };

bool leads(const Player& player) { return player.world[kBrothers].el(1)["uid"].whole() == player.uid; }

Json memberOf(const Json& person, int64_t place) {
  constexpr int64_t kHostPlace = 3;
  return Json::map({{"uid", person["uid"]}, {"uname", person["uname"]}, {"uphoto", person["uphoto"]}, {"host", place == 1 ? kHostPlace : place - 1}});
}
void join(Player& player, const Json& person) {
  Json all = player.world[kBrothers];
  if (!person || all.size() >= kMost || rows::find(all, "uid", person["uid"].whole())) return;
  all.add(memberOf(person, all.size() + 1));
  player.world.set(kBrothers, all);
}
void found(Player& player, const Json& host) {
  player.world.set(kBrothers, Json::array());
  join(player, host);
}

std::string rewardOf(const Player& player) {               // for as many as there are; alone nobody can swear
  const int64_t count = player.world[kBrothers].size();
  return count < 2 ? "" : player.world["getItemUseList"].el(static_cast<int>(count) + 1).text();
}

const Later comes{"brotherComes", [](Player& player, const Json& uid) {
                    if (player.world[kBrothers].size() == 0) return;
                    join(player, person(player, uid.whole()));
                    player.push(Members, player.world[kBrothers].write());
                  }};
const Later swears{"hostSwears", [](Player& player, const Json&) {
                     if (player.world[kBrothers].size() == 0 || leads(player)) return;
                     const std::string reward = rewardOf(player);
                     give(player, reward);
                     player.world.set(kBrothers, Json::array());
                     player.push(Rewards, reward);
                   }};

Json candidates(const Player& player) {
  constexpr int kShown = 20;
  Json all = Json::array();
  for (const Json& person : people(player)) {
    if (person["ustate"] != player.data("getPlayerInfo")["ustate"] || all.size() == kShown) continue;
    Json row = Json::map({{"online", isOnline(player, person["uid"].whole()) ? 1 : 0}});
    for (const char* field : {"uid", "ulevel", "uname", "uphoto", "uoffice_lv"}) row.set(field, person[field]);
    all.add(row);
  }
  rows::sort(all, {{"online", Down}, {"ulevel", Down}});
  return all;
}

Json invite(Player& player, const Json& uids) {
  if (!leads(player)) return refuse("您不是发起桃园结义的人");
  int64_t when = player.now();
  for (const int64_t uid : numbers(uids.text()))
    if (isOnline(player, uid)) comes.at(player, when += 4, uid);
  return ok();
}

Json attend(Player& player, int64_t uid) {                 // a third one comes, and then the host swears
  const Json host = person(player, uid), all = people(player);
  if (!host) return refuse("桃园结义已被解散");
  found(player, host);
  join(player, player.data("getPlayerInfo"));
  const auto third = std::ranges::find_if(all, [&](const Json& one) { return one["uid"] != host["uid"] && isOnline(player, one["uid"].whole()); });
  if (third != all.end()) comes.at(player, player.now() + 6, (*third)["uid"]);
  swears.at(player, player.now() + 12);
  return ok(player.world[kBrothers].write());
}

Json swear(Player& player) {
  const std::string reward = rewardOf(player);
  if (!leads(player)) return refuse("您不是发起桃园结义的人");
  if (reward.empty()) return refuse("一个人无法结义");
  if (!pay(player, kOath)) return tooPoor(kOath);
  player.world.set(kBrothers, Json::array());
  return ok(give(player, reward));
}

const Command replies[] = {
    {"heldSwearBrotherhood",
     [](Player& player, const Json&) {
       if (held(player, 15009) == 0) return tooPoor(kOath);
       found(player, player.data("getPlayerInfo"));
       return ok();
     }},
    {"getSwearBrotherhoodInviteList", [](Player& player, const Json&) { return ok(candidates(player)); }},
    {"sendSwearBrotherhoodInvite", [](Player& player, const Json& given) { return invite(player, given.el(1)); }},
    {"attendSwearBrotherhood", [](Player& player, const Json& given) { return attend(player, given.el(1).whole()); }},
    {"startSwearBrotherhood", [](Player& player, const Json&) { return swear(player); }},
    {"leaveSwearBrotherhood",
     [](Player& player, const Json&) {
       player.world.set(kBrothers, Json::array());
       return ok();
     }},
};

}  // namespace
}  // namespace server
