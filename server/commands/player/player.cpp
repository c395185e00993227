// The player himself: his record, his items, and the bundle with which a session begins.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/pieces.h"
#include "server/purse.h"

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
  recover(player);
  Json reply = player.world["getPlayerInfo"], now = reply.el(2);          // what only the clock changes isn't kept
  now.set("u_tili_left_ts", now["u_tili_next"].whole() - player.now());
  now.set("server_time", player.now());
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

constexpr int64_t kAll = -1;
Json items(const Player& player, int64_t type) {           // without those that nobody knows any more
  Json list = Json::array();
  const Json counts = player.world["items"];
  for (const std::string& id : counts.fields())
    if (const Json known = ConfigData::find("item", Json(id).whole()); known && (type == kAll || known["item_type"].whole() == type))
      list.add(Json::map({{"itemid", known["itemid"]}, {"count", counts[id]}, {"uid", player.uid}}));
  return list;
}

Json shareReport(Player& player) {
  const Json today = player.data("getShareMailCountInfo");
  if (today["count"].whole() >= today["max"].whole() && !payGold(player, today["gold"].whole())) return refuse("元宝不足");
  player.set("getShareMailCountInfo", "count", today["count"].whole() + 1);
  return player.world["getShareMailCountInfo"];
}

const Command replies[] = {
    {"getUserLoadingInfo",
     [](Player& player, const Json&) {
       Json parts = Json::map();
       for (const auto& [part, command] : kBundle) parts.set(part, replyOf(player, command));
       return ok(parts);
     }},
    {"getPlayerInfo", [](Player& player, const Json&) { return record(player); }},
    {"getUserTili", [](Player& player, const Json&) { return ok(record(player).el(2), player.now(), player.data("getPlayerInfo")["vip_left_ts"]); }},
    {"getItemsInfo", [](Player& player, const Json&) { return ok(items(player, kAll)); }},
    {"getItemsInfoByType", [](Player& player, const Json& arguments) { return ok(items(player, arguments.el(1).whole())); }},
    {"getItemCount", [](Player& player, const Json& arguments) { return ok(player.world["items"][arguments.el(1).text()].whole()); }},
    {"getBagInfo",
     [](Player& player, const Json& arguments) {
       Json bag = player.world["bags"].el(arguments.el(1).whole());
       const Json held[] = {pieces(player, EQUIPMENT, 0), player.world["items"], pieces(player, TREASURE, 0)};
       bag.set("usedCell", held[std::clamp<int64_t>(arguments.el(1).whole(), 1, 3) - 1].size());
       return ok(bag);
     }},
    {"buyUserTili",
     [](Player& player, const Json&) {
       const Json before = record(player).el(2);
       const int64_t price = before["u_tili_buy_need_gold"].whole();
       if (!payGold(player, price)) return refuse("元宝不足");
       player.set("getPlayerInfo", "u_tili", before["u_tili"].whole() + 100);
       player.set("getPlayerInfo", "u_tili_buy_count", before["u_tili_buy_count"].whole() + 1);
       player.set("getPlayerInfo", "u_tili_buy_need_gold", 50);
       return ok(record(player).el(2), price);
     }},
    {"shareBattleLog", [](Player& player, const Json&) { return shareReport(player); }},
    {"shareSpyLog", [](Player& player, const Json&) { return shareReport(player); }},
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
