// The season of the imperial city: its steps of rewards, its shop, and its rankings.
#include "server/commands/state/season.h"

#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/world/changes.h"
#include "server/commands/world/lands.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

// ---- The calendar: one season follows the other, with some days between them

constexpr const char* kSeason = "getNewInnerSeason";

Json seasonOf(const Player& player) {
  constexpr int64_t kPause = 2 * 86400, kSeasons = 6;
  const Json first = player.data(kSeason)["season"];
  const int64_t begun = first["start_ts"].whole(), turn = first["end_ts"].whole() - begun + kPause;
  const int64_t past = std::max<int64_t>(0, player.now() - begun) / turn;
  Json season = Json::map({{"season", (first["season"].whole() - 1 + past) % kSeasons + 1}});
  for (const char* time : {"start_ts", "harvest_ts", "end_ts"}) season.set(time, first[time].whole() + past * turn);
  return season;
}

// ---- Steps: each is claimed once

struct Ladder {
  const char *reply, *score, *taken;                       // the player's record
  const char *table, *need, *reward;
  Json (*since)(const Player&);                            // the score begins anew when that changes
};
Json thisSeason(const Player& player) { return seasonOf(player)["start_ts"]; }
Json thisWeek(const Player& player) { return weekOf(player.now()); }
constexpr Ladder kTowns{"getNewInnerCastleScoreInfo", "castleScore", "castleAward", "new_inner_castle_score", "cityScore", "reward", thisSeason},
    kWeek{"getNewInnerMyScore", "week_score", "week_award", "new_inner_week_reward", "point", "award", thisWeek};

Json scoreOf(Player& player, const Ladder& ladder) {
  const Json before = player.data(ladder.reply)["since"], now = ladder.since(player);
  if (before && before != now) player.setData(ladder.reply, Json::map({{ladder.score, 0}, {ladder.taken, ""}}));
  player.set(ladder.reply, "since", now);
  return player.data(ladder.reply);
}

// Points that he gains count for him and for his state.
constexpr int64_t kPoints = 76;                            // item
const Gain points{kPoints, [](Player& player, int64_t count) {
                    player.set(kWeek.reply, kWeek.score, scoreOf(player, kWeek)[kWeek.score].whole() + count);
                    Json items = player.world["items"];
                    items.set(std::to_string(kPoints), held(player, kPoints) + count);
                    player.world.set("items", items);
                    player.set(kTowns.reply, "totalScore", scoreOf(player, kTowns)["totalScore"].whole() + count);
                    return Json::map({{"itemid", kPoints}, {"count", count}});
                  }};

// Twice a day the towns of the centre count for whoever holds them.
int64_t nextCount(int64_t now) {
  constexpr int64_t kTimes[] = {12 * 3600, 21 * 3600, 36 * 3600};
  const int64_t day = Time::midnight(now);
  return day + *std::ranges::find_if(kTimes, [&](int64_t time) { return day + time > now; });
}
const Later townsCount{"townsCount", [](Player& player, const Json&) {
                         constexpr int64_t kCapital = 10;
                         if (!isImperial(stateOf(player))) return;
                         int64_t value = scoreOf(player, kTowns)[kTowns.score].whole();
                         for (const Json& row : Realm{player}.places())
                           if (const Land land{row}; land.owner() == player.data("getPlayerInfo")["ustate"].as<int>())
                             value += land.type() == LandType::NEW_CAPITAL ? kCapital : 1;
                         player.set(kTowns.reply, kTowns.score, value);
                         townsCount.at(player, nextCount(player.now()));
                       }};

Json claim(Player& player, const Ladder& ladder, int64_t step) {
  const Json steps = ConfigData::rows(ladder.table), own = scoreOf(player, ladder);
  std::vector<int64_t> taken = numbers(own[ladder.taken].text());
  taken.resize(static_cast<size_t>(steps.size()));
  if (step < 1 || step > steps.size() || own[ladder.score].whole() < steps.el(step)[ladder.need].whole()) return refuse("尚未达成");
  int64_t& flag = taken[static_cast<size_t>(step) - 1];
  if (std::exchange(flag, 1) == 1) return refuse("奖励已领取");
  player.set(ladder.reply, ladder.taken, fmt::format("{}", fmt::join(taken, ",")));
  return ok(give(player, steps.el(step)[ladder.reward]));
}

// ---- The shop. What a week allows begins anew on Mondays; flags and titles are sold once a season

constexpr const char* kShop = "getExchangeJadeInfo";
constexpr int64_t kJade = 74, kPaper = 78;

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
  const Json good = rows::find(ConfigData::rows("state_jade_shop"), "id", id), season = seasonOf(player)["season"];
  Json sold = shop(player).el(2)["info"];
  const int64_t count = rows::find(sold, "sid", id)["count"].whole();
  if (!good || (good["limit2"].whole() != -1 && good["limit2"] != season)) return refuse("该商品不在本赛季出售");
  if (player.data("getPlayerInfo")["ulevel"].whole() < good["level"].whole()) return refuse("主公等级不足");
  if (count >= good["limit"].whole()) return refuse("兑换次数已用完");
  if (!pay(player, fmt::format("{}|{}", kJade, good["need_num"].whole()))) return refuse("玉玺碎片不足");
  rows::put(sold, "sid", Json::map({{"sid", id}, {"count", count + 1}}));
  player.set(kShop, "info", sold);
  const Json gain = fmt::format("{}|{}", good["itemid"].whole(), good[isSeasons(good) ? "limit2" : "count"].whole());
  return ok(give(player, gain), Json::array({Json::map({{"itemid", kJade}, {"count", good["need_num"]}})}));
}

Json exchangeMap(Player& player, int64_t id) {
  const Json good = rows::find(ConfigData::rows("state_map_shop"), "id", id);
  const int64_t papers = player.data(kShop)["count"].whole(), price = good["count"].whole();
  if (!good || papers < price) return refuse("紫图兑换券不足");
  player.set(kShop, "count", papers - price);
  return ok(give(player, fmt::format("{}|1", good["itemid"].whole())), Json::array({Json::map({{"itemid", kPaper}, {"count", price}})}));
}

// ---- Rankings

Json page(const Json& inOrder, int64_t number, const char* own, const Json& whose) {
  constexpr int64_t kPage = 10;
  Json shown = Json::array();
  int64_t rank = 0, found = -1;
  for (Json row : inOrder) {
    row.set("rank", ++rank);
    if (row[own] == whose) found = rank;
    if ((rank - 1) / kPage == number - 1) shown.add(row);
  }
  return ok(Json::map({{"ranks", shown}, {"rank", found}, {"page", number}, {"total", rank}}));
}

Json cardOf(const Player& player, int64_t state, const Json& record) {
  const Json king = kingOf(player, state);
  Json card = Json::map(
      {{"king_name", king["uname"]},
       {"reign_title", record["reign_title"]},
       {"consist",
        Json::array({Json::map({{"state_name", stateRecord(player, state % kImperial)["reign_title"]}, {"ori_ustate", state % kImperial}})})}});
  for (const char* field : {"ulevel", "upower", "usign", "uphoto"}) card.set(field, king[field]);
  return card;
}

Json states(Player& player, int64_t number) {
  constexpr int64_t kDay = 86400, kExpOfAPoint = 5000, kTownsShare = 3;   // made-up members gain points each day
  const int64_t days = (player.now() - seasonOf(player)["start_ts"].whole()) / kDay;
  Json all = Json::array();
  for (const Json& record : player.everybody->world["states"]) {
    const int64_t state = record["id"].whole();
    if (!isImperial(state)) continue;
    const int64_t score = state == stateOf(player) ? scoreOf(player, kTowns)["totalScore"].whole() : record["exp"].whole() * days / kExpOfAPoint;
    all.add(Json::map({{"ustate", state % kImperial},
                       {"state_info", cardOf(player, state, record).write()},
                       {"inner_map_score", score},
                       {"inner_map_score_city", score / kTownsShare}}));
  }
  rows::sort(all, {{"inner_map_score", Down}});
  return page(all, number, "ustate", stateOf(player) % kImperial);
}

Json players(Player& player, int64_t number) {
  constexpr int64_t kPowerOfAPoint = 107;
  Json all = Json::array();
  const auto add = [&](const Json& who, int64_t score) {
    all.add(Json::map({{"uid", who["uid"]}, {"uname", who["uname"]}, {"state", who["ustate"]}, {"score", score}}));
  };
  for (const Json& who : people(player)) add(who, who["upower"].whole() / kPowerOfAPoint);
  add(player.data("getPlayerInfo"), scoreOf(player, kWeek)[kWeek.score].whole());
  rows::sort(all, {{"score", Down}});
  return page(all, number, "uid", player.uid);
}

const Command replies[] = {
    {kSeason, [](Player& player, const Json&) { return ok(Json::map({{"season", seasonOf(player)}})); }},
    {kTowns.reply, [](Player& player, const Json&) { return ok(scoreOf(player, kTowns)); }},
    {kWeek.reply, [](Player& player, const Json&) { return ok(scoreOf(player, kWeek)); }},
    {"getCastleScoreReward", [](Player& player, const Json& given) { return claim(player, kTowns, given.el(1).whole()); }},
    {"getWeekScoreReward", [](Player& player, const Json& given) { return claim(player, kWeek, given.el(1).whole()); }},
    {kShop, [](Player& player, const Json&) { return shop(player); }},
    {"exchangeJade", [](Player& player, const Json& given) { return exchangeJade(player, given.el(1).whole()); }},
    {"exchangeMap", [](Player& player, const Json& given) { return exchangeMap(player, given.el(1).whole()); }},
    {"getNewInnerGlobalStateRank", [](Player& player, const Json& given) { return states(player, given.el(1).whole()); }},
    {"getNewInnerPersonalScoreRank", [](Player& player, const Json& given) { return players(player, given.el(1).whole()); }},
};

}  // namespace

int64_t seasonAwake(const Player& player) { return isInSeason(player) ? seasonOf(player)["season"].whole() : 0; }

}  // namespace server
