// The shop of the season. What a week allows begins anew on Mondays; flags and titles are sold once a season.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/state/season.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kShop = "getExchangeJadeInfo";
constexpr int64_t kPaper = 78;

bool isSeasons(const Json& good) { return good["itemid"].whole() == SEASON_FLAG || good["itemid"].whole() == SEASON_FRAME; }

Json soldSoFar(Player& player) {
  const Json before = player.data(kShop);
  const int64_t week = weekOf(player.now());
  if (!before["week"] || before["week"].whole() == week) return before["info"];
  Json kept = Json::array();
  for (const Json& sold : before["info"])
    if (isSeasons(rows::find(ConfigData::rows("state_jade_shop"), "id", sold["sid"].whole()))) kept.add(sold);
  return kept;
}

Json shop(Player& player) {
  player.set(kShop, "info", soldSoFar(player));
  player.set(kShop, "week", weekOf(player.now()));
  return player.world[kShop];
}

Json exchangeJade(Player& player, int64_t id) {
  const Json good = rows::find(ConfigData::rows("state_jade_shop"), "id", id), season = seasonAt(player, player.now())["season"];
  const int64_t count = rows::find(shop(player).el(2)["info"], "sid", id)["count"].whole();
  if (!good || (good["limit2"].whole() != -1 && good["limit2"] != season)) return refuse("该商品不在本赛季出售");
  if (player.profile().level() < good["level"].whole()) return refuse("主公等级不足");
  if (count >= good["limit"].whole()) return refuse("兑换次数已用完");
  if (!pay(player, itemText(JADE_SEAL, good["need_num"].whole()))) return refuse("玉玺碎片不足");
  player.change(fmt::format("{}/info", kShop), "sid", id, [&](Json& sold) { sold.set("count", count + 1); });
  const Json gain = itemText(good["itemid"].whole(), good[isSeasons(good) ? "limit2" : "count"].whole());
  return ok(give(player, gain), Json::array({Json::map({{"itemid", JADE_SEAL}, {"count", good["need_num"]}})}));
}

Json exchangeMap(Player& player, int64_t id) {
  const Json good = rows::find(ConfigData::rows("state_map_shop"), "id", id);
  const int64_t papers = player.data(kShop)["count"].whole(), price = good["count"].whole();
  if (!good || papers < price) return refuse("紫图兑换券不足");
  player.set(kShop, "count", papers - price);
  return ok(give(player, fmt::format("{}|1", good["itemid"].whole())), Json::array({Json::map({{"itemid", kPaper}, {"count", price}})}));
}

const Gain papers{kPaper, [](Player& player, int64_t count) {              // they lie in no bag
                    player.set(kShop, "count", player.data(kShop)["count"].whole() + count);
                    return Json::map({{"itemid", kPaper}, {"count", count}});
                  }};

const Command replies[] = {
    {kShop, [](Player& player, const Json&) { return shop(player); }},
    {"exchangeJade", [](Player& player, const Json& arguments) { return exchangeJade(player, arguments.el(1).whole()); }},
    {"exchangeMap", [](Player& player, const Json& arguments) { return exchangeMap(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
