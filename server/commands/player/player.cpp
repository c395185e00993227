// The player himself: his record, and the bundle with which a session begins.
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

Json replyOf(Player& player, std::string_view command) {
  const Command::Answer* code = Command::find(command);
  return code ? (*code)(player, Json::array()) : player.world[command];
}

// A point of stamina every few minutes, as long as there is too little.
void recover(Player& player) {
  constexpr int64_t kPause = 300, kFull = 100;
  const Json before = player.data("getPlayerInfo");
  int64_t tili = before["u_tili"].whole(), next = before["u_tili_next"].whole();
  if (next == 0) next = player.now() + before["u_tili_left_ts"].whole();
  for (; next <= player.now(); next += kPause) tili = std::max(tili, std::min(tili + 1, kFull));
  player.set("getPlayerInfo", "u_tili", tili);
  player.set("getPlayerInfo", "u_tili_next", next);
}

Json record(Player& player) {
  constexpr int64_t kGold = 50;                            // for more stamina; the first of a day is free
  const int64_t bought = doneToday(player, "stamina");
  recover(player);
  Json reply = player.world["getPlayerInfo"], now = reply.el(2);          // what only the clock changes isn't kept
  now.set("u_tili_left_ts", now["u_tili_next"].whole() - player.now());
  now.set("vip_left_ts", std::max<int64_t>(0, now["vip_ts"].whole() - player.now()));
  now.set("server_time", player.now());
  now.set("u_tili_buy_count", bought);
  now.set("u_tili_buy_need_gold", bought ? kGold : 0);
  reply.set("2", now);
  return reply;
}

// Each part of the bundle is the reply to a command of its own.
// clang-format off
constexpr std::pair<const char*, const char*> kBundle[] = {
  {"player_info", "getPlayerInfo"}, {"friend_apply", "friendApplications"}, {"resource", "getUserResource"}, {"building", "getBuildingInfo"},
  {"building_lvup", "getAllCanLvUpBuildings"}, {"building_res", "getAllResBuildingInfo"}, {"building_team", "getBuildingTeamInfo"},
  {"building_running", "getRunningBuilding"}, {"soldiers", "getAllSoldiers"}, {"mail", "getMailsInfoInit2"}, {"task", "getAllTaskInfo"},
  {"state_build", "getStateBuildInfo"}, {"state_rank", "getStateRankInfo"}, {"buff_svc", "getSvcBuffInfo"}, {"buff_user", "getUserBuffInfo"},
  {"militaryBuff_user", "militaryBuffs"}, {"munitionBuff_user", "munitionBuffs"}, {"tech", "getTechFinishedInfo"}, {"server", "getServerInfoOpen"},
  {"act", "getAllActivity"}, {"user_func", "getUserConstFuncInfo"}, {"user_photo", "getUserPhotoEx"}, {"map_step", "getMapStep"}};
// clang-format on

const Command replies[] = {
    {"getUserLoadingInfo",
     [](Player& player, const Json&) {
       Json parts = Json::map();
       for (const auto& [part, command] : kBundle) parts.set(part, replyOf(player, command));
       return ok(parts);
     }},
    {"getPlayerInfo",
     [](Player& player, const Json&) {
       enlist(player);
       return record(player);
     }},
    {"getUserTili",
     [](Player& player, const Json&) {
       const Json now = record(player).el(2);
       return ok(now, player.now(), now["vip_left_ts"]);
     }},
    {"buyUserTili",
     [](Player& player, const Json&) {
       const Json before = record(player).el(2);
       const int64_t price = before["u_tili_buy_need_gold"].whole();
       if (!payGold(player, price)) return refuse("元宝不足");
       player.set("getPlayerInfo", "u_tili", before["u_tili"].whole() + 100);
       countToday(player, "stamina");
       return ok(record(player).el(2), price);
     }},
    {"createUinfo",
     [](Player& player, const Json& arguments) {
       const int64_t state = arguments.el(3).whole() % 10;    // of several that a branch server holds, the last
       if (state < 1 || state > 3) return refuse("请选择国家");
       player.set("getPlayerInfo", "ustate", state);
       return ok(0, state);
     }},
    {"changeUstate",
     [](Player& player, const Json& arguments) {
       player.set("getPlayerInfo", "ustate", arguments.el(1));
       return ok();
     }},
};

}  // namespace
}  // namespace server
