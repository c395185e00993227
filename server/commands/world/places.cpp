// What waits to be found around a player's castle. Each place holds something else once it has been taken, or after some hours.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/city/production.h"
#include "server/deeds.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char *kPlaces = "places", *kMade = "placesMade";

struct Kind {
  int land, row;                                           // row: of its configuration
  int yield, yieldALevel;                                  // yieldALevel: for each level of the lord; 0: one of it
  int cost;                                                // the resource; 0: nothing
  int seconds;
};
constexpr Kind kKinds[] = {{501, 1, SILVER, 400, 0, 300},  {503, 2, FOOD, 400, 0, 600}, {513, 5, 57, 0, WOOD, 0},
                           {511, 3, IRON, 200, FOOD, 900}, {512, 4, 56, 0, FOOD, 0},    {601, 6, 13001, 0, 0, 1800}};

Json newPlace(Player& player, int64_t id) {
  constexpr int64_t kStays = 4 * 3600, kCostALevel = 60;
  const int64_t made = player.world[kMade].whole(), level = player.profile().level();
  player.world.set(kMade, made + 1);
  const auto& [land, row, yield, yieldALevel, cost, seconds] = kKinds[static_cast<size_t>(made) % std::size(kKinds)];
  return Json::map({{"pindex", id},
                    {"land_type", land},
                    {"resid", row},
                    {"output", itemText(yield, yieldALevel ? yieldALevel * level : 1)},
                    {"cost", cost ? itemText(cost, kCostALevel * level) : ""},
                    {"is_collect", 0},
                    {"update_ts", player.now() + kStays},
                    {"end_ts", 0},
                    {"need_ts", seconds}});
}

Json places(Player& player) {
  constexpr int64_t kMany = 3;
  Json all = player.world[kPlaces] ? player.world[kPlaces] : Json::array();
  for (int64_t id = 1; id <= kMany; ++id) {
    Json place = rows::find(all, "pindex", id);
    const bool isOld = place["is_collect"].whole() == 0 && place["update_ts"].whole() <= player.now();
    if (isOld) place = newPlace(player, id);
    place.set("svc_ts", player.now());
    rows::put(all, "pindex", place);
  }
  player.world.set(kPlaces, all);
  return all;
}

void keep(Player& player, const Json& place) {
  player.change(kPlaces, [&](Json& all) { rows::put(all, "pindex", place); });
}

Json begin(Player& player, int64_t id) {
  constexpr int64_t kAtOnce = 2;
  const Json all = places(player);
  Json place = rows::find(all, "pindex", id);
  if (!place || place["is_collect"].whole() == 1) return refuse("无法采集");
  const auto isTaken = [](const Json& other) { return other["is_collect"].whole() == 1; };
  const auto isReady = [&](const Json& other) { return isTaken(other) && other["end_ts"].whole() <= player.now(); };
  if (std::ranges::count_if(all, isTaken) >= kAtOnce)
    return refuse(std::ranges::any_of(all, isReady) ? "先去收取已经采完的，发着光的便是" : "同时只能采集两处");
  const std::string cost = place["cost"].text();
  if (!pay(player, cost)) return refuse("所需资源不足");
  place.set("is_collect", 1);
  place.set("end_ts", player.now() + place["need_ts"].whole());
  keep(player, place);
  did(player, Deed::Gathered);
  return ok(cost);
}

// The hourglasses of some end what is under way at home. Where nothing is, he gets soldiers or silver instead.
std::string yieldOf(Player& player, const Json& place) {
  constexpr int64_t kRecruiting = 512, kBuilding = 513, kSoldiersALevel = 10, kSilverALevel = 120;
  const int64_t land = place["land_type"].whole(), level = player.profile().level();
  const auto trains = [&](const char* type) { return findProduction(player, type)["leftTime"].whole() > 0; };
  const Json teams = player.data("getBuildingTeamInfo");
  const bool isRecruiting = trains(ProduceType::SOLIDER_FOOT) || trains(ProduceType::SOLIDER_ARCHER) || trains(ProduceType::SOLIDER_CAVALRY),
             isBuilding = std::ranges::any_of(teams, [](const Json& job) { return job["isused"].whole() == 1; });
  if (land == kRecruiting && !isRecruiting) return itemText(soldierItem(SoldierType::FOOT), kSoldiersALevel * level);
  if (land == kBuilding && !isBuilding) return itemText(SILVER, kSilverALevel * level);
  return place["output"].text();
}

Json gather(Player& player, int64_t id) {
  const Json place = rows::find(places(player), "pindex", id);
  if (place["is_collect"].whole() != 1 || place["end_ts"].whole() > player.now()) return refuse("尚未采集完成");
  keep(player, newPlace(player, id));
  return ok(give(player, yieldOf(player, place)));
}

const Command replies[] = {{"getUserMapRes", [](Player& player, const Json&) { return ok(places(player)); }},
                           {"doUserMapResCollect", [](Player& player, const Json& arguments) { return begin(player, arguments.el(1).whole()); }},
                           {"gainUserMapResCollect", [](Player& player, const Json& arguments) { return gather(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
