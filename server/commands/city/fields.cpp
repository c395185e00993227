// The fields around the town: what stands there, how more are opened, and the levies on them.
#include "server/commands/city/fields.h"

#include "game/buildings/output.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "server/activities.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/world/year.h"
#include "server/deeds.h"
#include "server/heroes.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kArea = 100;
constexpr const char *kHired = "talent_buf", *kImproved = "improve_buf";   // bonuses in ten-thousandths, and in plain amounts

Json levy(Player& player) {
  if (levies(player)["free_count"].whole() < 1) return refuse("今日可征收次数不足");
  const Json gains = yieldOfALevy(player);
  const Json tax = player.change("taxes", [](Json& now) { now.set("free_count", now["free_count"].whole() - 1); });
  did(player, Deed::Levied);
  give(player, fmt::format("1|{},2|{},3|{},4|{}", gains.el(1).whole(), gains.el(2).whole(), gains.el(3).whole(), gains.el(4).whole()));
  return ok(gains.el(1), gains.el(2), gains.el(3), gains.el(4), tax);
}

Json opened(Player& player, int64_t pos) {
  player.change("plots", "building_pos", pos, [](Json& plot) { plot.set("is_unlock", 1); });
  return rows::find(fields(player), "building_pos", pos);
}

Json openByPlan(Player& player, int64_t pos) {
  constexpr int64_t kPlan = 1;
  const Json field = rows::find(fields(player), "building_pos", pos), way = ConfigData::find("building_unlock", field["building_type"].whole(), pos);
  if (!field || field["is_unlock"].whole() == 1 || way["unlock_type"].whole() != kPlan) return refuse("无法解锁");
  const std::string plan = way["unlock_condition"].text();
  if (!pay(player, plan)) return refuse("图纸不足");
  return ok(opened(player, pos), plan);
}

Json join(Player& player, int64_t hero) {                  // the first one serves at once
  const bool isFirst = player.world["heroes"].size() == 0;
  const Json joined = newHero(player, hero);
  if (!joined || !isFirst) return joined;
  return heroRecord(player, player.change("heroes", "h_id", hero, [](Json& row) { row.set("enable", Duty::Army); }));
}

// The condition names the story: "field_1_15".
Json openByStory(Player& player, std::string_view story) {
  constexpr int64_t kBattle = 2, kRescue = 3, kFirstYard = 201, kFirstRescued = 2000045, kRescued = 2000029;
  for (const Json& field : fields(player)) {
    const Json way = ConfigData::find("building_unlock", field["building_type"].whole(), field["building_pos"].whole());
    const int64_t kind = way["unlock_type"].whole();
    if (field["is_unlock"].whole() == 1 || (kind != kBattle && kind != kRescue) || way["unlock_condition"].text() != story) continue;
    const int64_t pos = field["building_pos"].whole();
    return ok(Json::array({opened(player, pos)}), kind == kRescue ? join(player, pos == kFirstYard ? kFirstRescued : kRescued) : Json());
  }
  return refuse("无法解锁");
}

void add(Json& plots, int64_t pos, bool open, int64_t level = 0) {         // unless it is there already
  if (!rows::find(plots, "building_pos", pos))
    plots.add(Json::map({{"building_pos", pos}, {"building_type", pos / kArea}, {"building_level", level}, {"is_unlock", open ? 1 : 0}}));
}

// What his victories in the campaign have opened, in the areas that there are.
void addWon(const Player& player, Json& plots) {
  const int64_t next = player.data("getPlayerInfo")["mission"]["umid"].whole();
  for (const Json& way : ConfigData::rows("building_unlock")) {
    const int64_t pos = way["building_pos"].whole(), mission = way["mission_id"].whole();
    if (mission == 0 || mission >= next || !rows::find(plots, "building_pos", pos / kArea * kArea + 1)) continue;
    Json plot = rows::find(plots, "building_pos", pos);
    if (!plot) plot = Json::map({{"building_pos", pos}, {"building_type", way["building_type"]}, {"building_level", 0}});
    if (plot["is_unlock"].flag()) continue;
    plot.set("is_unlock", 1);
    rows::put(plots, "building_pos", plot);
  }
}

// Behind those that missions open stands another one, for which he needs a plan or must hear a story, until the last is his.
void addNext(Json& plots) {
  constexpr int64_t kWon = 8, kAll = 16;
  for (int64_t area = 1; area <= 4; ++area)
    for (int64_t pos = area * kArea + kWon; pos < area * kArea + kAll && rows::find(plots, "building_pos", pos)["is_unlock"].flag(); ++pos)
      add(plots, pos + 1, false);
}

Json wayTo(int64_t pos) { return ConfigData::find("building_unlock", pos / kArea, pos); }
bool isWon(int64_t pos) { return wayTo(pos)["mission_id"].flag(); }        // in the campaign
bool isFree(int64_t pos) { return !isWon(pos) && !wayTo(pos)["unlock_type"].flag(); }

Json land(Player& player) {
  constexpr int64_t kPalace[] = {2, 2, 2, 7}, kAtFirst = 5;                // its level that opens an area, and how much of it he sees then
  const Json areas = player.world["fields"], before = player.world["plots"];
  Json plots = before ? before : Json::array();
  for (const std::string& area : areas.fields()) {
    int64_t pos = numbers(area)[0] * kArea;
    for (const Json& level : areas[area]) add(plots, ++pos, level.whole() >= 0, std::max<int64_t>(0, level.whole()));
  }
  for (int64_t area = 1; area <= std::ssize(kPalace); ++area)
    for (int64_t pos = area * kArea + 1; player.levelOf(BuildingType::PALACE) >= kPalace[area - 1] && pos <= area * kArea + kAtFirst; ++pos)
      add(plots, pos, isFree(pos));
  addWon(player, plots);
  addNext(plots);
  player.world.set("plots", plots);
  return plots;
}

// What runs today makes one of them twice as much.
Json activityBonus(const Player& player) {
  constexpr std::pair<int64_t, const char*> kTwice[] = {{131, "3"}, {132, "1"}, {133, "2"}, {134, "4"}};
  Json all = Json::map();
  for (const auto& [activity, resource] : kTwice) all.set(resource, activityOf(player, activity) ? 1 : 0);
  return all;
}

const Command replies[] = {
    {"unLockResBuilding", [](Player& player, const Json& arguments) { return openByPlan(player, arguments.el(1).whole()); }},
    {"unlockStoryBuilding", [](Player& player, const Json& arguments) { return openByStory(player, arguments.el(1).text()); }},
    {"doTax", [](Player& player, const Json&) { return levy(player); }},
};

}  // namespace

// A free levy comes each hour, up to twelve.
Json levies(Player& player) {
  constexpr int64_t kHour = 3600, kMost = 12;
  return player.change("taxes", [&](Json& tax) {
    const int64_t come = std::max<int64_t>(0, (player.now() - tax["last_ts"].whole()) / kHour);
    tax.set("free_count", std::min(kMost, tax["free_count"].whole() + come));
    tax.set("last_ts", tax["last_ts"].whole() + come * kHour);
    tax.set("svc_time", player.now());
  });
}

// The world says their levels by area: below 0 they are locked, and what is missing he has not heard of yet.
// Nor does he hear of what a mission opens until he has won it, for it would stand there and answer no touch.
Json fields(Player& player) {
  const Json free = levies(player)["free_count"];
  Json list = Json::array();
  for (Json row : land(player)) {
    if (!row["is_unlock"].flag() && isWon(row["building_pos"].whole())) continue;
    const int64_t level = row["building_level"].whole();
    row.set("get", level * 40);
    row.set("r_story", level * 900);
    row.set("free_count", free);
    list.add(row);
  }
  return list;
}

Json outputSources(Player& player) {
  constexpr int64_t kGrown = 34;                           // a field's last level before it is improved
  Json base = Json::map({{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}}), improved = base;
  for (const Json& field : fields(player)) {
    const int64_t type = field["building_type"].whole(), level = field["building_level"].whole();
    const auto yieldAt = [type](int64_t at) { return ConfigData::find("lv_res", type, at)["output_hour"].whole(); };
    const std::string name = std::to_string(type);
    const int64_t grown = yieldAt(std::min(level, kGrown));
    base.set(name, base[name].whole() + grown);
    improved.set(name, improved[name].whole() + yieldAt(level) - grown);
  }
  Json sources = Json::array({Json::map({{"base", base}}), Json::map({{kImproved, improved}})});
  for (const Json& bonus : player.world["outputBonuses"]) sources.add(bonus);
  sources.add(Json::map({{"svc_buf", seasonYield(player)}}));
  sources.add(Json::map({{"act_buf", activityBonus(player)}}));
  sources.add(Json::map({{kHired, talentYield(player)}}));
  return sources;
}

Json yieldOfALevy(Player& player) {                        // as the office reckons it
  const OutputRow total = outputRows(outputSources(player), false).back();
  Json gains = Json::array();
  for (const int64_t amount : total.amounts) gains.add(amount);
  return gains;
}

void setField(Player& player, int64_t pos, int64_t type, int64_t level) {
  player.change("plots", "building_pos", pos, [&](Json& plot) {
    plot.set("building_type", type);
    plot.set("building_level", level);
  });
}

}  // namespace server
