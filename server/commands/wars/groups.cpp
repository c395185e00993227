// Wars of states over towns: whoever declares one gathers his fellows for some minutes, then they fight.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/people.h"

namespace {

constexpr const char* kGroups = "groups";
constexpr int64_t kGathering = 300, kPeace = 4 * 3600;     // seconds

// Each of his state who comes brings his soldiers; the higher the town, the more defend it.
int64_t attackers(const Json& group, int64_t now) {
  constexpr int64_t kEach = 24000, kBetween = 40;
  return kEach * (1 + std::clamp<int64_t>(now - group["begun"].whole(), 0, kGathering) / kBetween);
}
int64_t defenders(const Json& group) { return group["land_lv"].whole() * 15000; }

void fight(Player& player, const Json& number) {
  constexpr int kLandsChanged = 5;                         // push
  Json all = player.world[kGroups];
  const Json group = rows::find(all, "gtid", number.whole());
  rows::remove(all, "gtid", number.whole());
  player.world.set(kGroups, all);
  if (group && attackers(group, player.now()) > defenders(group))
    keepTown(player, Spot::of(group["aim_pos"]),
             Json::map({{"state", group["state"]}, {"cqr_uid", group["state"]}, {"castle_name", ""}, {"protect_ts", player.now() + kPeace}}));
  player.push(kLandsChanged);
}
const Later end{"stateWar", fight};

Json declare(Player& player, const Json& castleId) {
  constexpr int kStateWar = 99;
  const Land town{Realm{player}.at(Spot::of(castleId))};
  const Json own = player.data("getPlayerInfo");
  Json all = player.world[kGroups];
  if (town.kind().group != LandKind::Group::Town) return refuse("目标已消失");
  if (own["ustate"].whole() == 0 || town.state() == own["ustate"].whole()) return refuse("无法攻打本国城池");
  if (town.row["protect_ts"].whole() == 1 || town.row["protect_ts"].whole() > player.now()) return refuse("对方处于保护中");
  if (rows::find(all, "aim_pos", town.castleId().whole())) return refuse("本国已对此地发起国战");
  int64_t number = 1;
  for (const Json& group : all) number = std::max(number, group["gtid"].whole() + 1);
  const int64_t start = player.now() + kGathering;
  all.add(Json::map({{"gtid", number},
                     {"g_type", kStateWar},
                     {"uid", own["uid"]},
                     {"state", own["ustate"]},
                     {"atk_state", own["ustate"]},
                     {"aim_state", town.state()},
                     {"def_state", town.state()},
                     {"ori_pos", own["castle_id"]},
                     {"aim_pos", town.castleId()},
                     {"land_type", town.type()},
                     {"land_lv", town.row["land_lv"]},
                     {"castle_name", town.row["castle_name"]},
                     {"begun", player.now()},
                     {"end_ts", start}}));
  player.world.set(kGroups, all);
  end.at(player, start, number);
  return ok();
}

Json listed(const Player& player, const Json& castleId) {  // of one town, or all
  Json found = Json::array();
  for (Json group : player.world[kGroups]) {
    if (castleId && group["aim_pos"].whole() != castleId.whole()) continue;
    for (const char* field : {"atk_blood", "atknum"}) group.set(field, attackers(group, player.now()));
    for (const char* field : {"def_blood", "defnum"}) group.set(field, defenders(group));
    found.add(group);
  }
  return ok(found);
}

const Command replies[] = {{"createAtkGroup", [](Player& player, const Json& given) { return declare(player, given.el(1)); }},
                           {"getAllGroups", [](Player& player, const Json&) { return listed(player, {}); }},
                           {"getAllCenterGroups", [](Player& player, const Json&) { return listed(player, {}); }},
                           {"getGroupInfoDetailByPos", [](Player& player, const Json& given) { return listed(player, given.el(1)); }}};

}  // namespace
