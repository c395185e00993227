// The player himself: his record, and the bundle with which a session begins.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "server/activities.h"
#include "server/commands/tasks/progress.h"
#include "server/commands/world/lands.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kStamina = "stamina";
constexpr int64_t kMoreStamina = 148;                      // the activity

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

int64_t purchases(const Player& player) {                  // of stamina, for gold; an activity sells some more
  return ConfigData::find("vip", player.profile().vip())["tili_buy"].whole();
}
int64_t priceOfStamina(const Player& player, int64_t bought) {             // the first of a day is free, those of the activity are dearer
  constexpr int64_t kGold = 50, kLater = 100;
  if (bought == 0) return 0;
  return bought > purchases(player) ? kLater : kGold;
}

Json record(Player& player) {
  const int64_t bought = doneToday(player, kStamina);
  recover(player);
  Json reply = player.world["getPlayerInfo"], now = reply.el(2);          // what only the clock changes isn't kept
  now.set("u_tili_left_ts", now["u_tili_next"].whole() - player.now());
  now.set("vip_left_ts", std::max<int64_t>(0, now["vip_ts"].whole() - player.now()));
  now.set("server_time", player.now());
  now.set("raw_time_zone_offset", 1000 * Time::zone(player.now()));       // his days begin as those of this machine
  now.set("u_tili_buy_count", bought);
  now.set("u_tili_buy_need_gold", priceOfStamina(player, bought));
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
       remindOfTask(player);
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
       const int64_t price = before["u_tili_buy_need_gold"].whole(), bought = doneToday(player, kStamina);
       if (bought > 0 && bought >= purchases(player) + (activityOf(player, kMoreStamina) ? 3 : 0)) return refuse("今日体力购买次数已达上限");
       if (!payGold(player, price)) return refuse("元宝不足");
       player.set("getPlayerInfo", "u_tili", before["u_tili"].whole() + 100);
       countToday(player, kStamina);
       return ok(record(player).el(2), price);
     }},
    {"createUinfo",
     [](Player& player, const Json& arguments) {
       const int64_t state = arguments.el(3).whole() % 10;    // of several that a branch server holds, the last
       if (state < 1 || state > 3) return refuse("请选择国家");
       if (player.profile().state()) return refuse("您已有所属国家");
       player.set("getPlayerInfo", "ustate", state);
       settleApart(player);
       return ok(0, state);
     }},
    {"changeUstate",
     [](Player& player, const Json& arguments) {
       const int64_t state = arguments.el(1).whole();
       if (state < 1 || state > 3) return refuse("请选择国家");
       if (!player.world["merged"]) return refuse("您已有所属国家");
       player.set("getPlayerInfo", "ustate", state);
       return ok();
     }},
};

}  // namespace
}  // namespace server
