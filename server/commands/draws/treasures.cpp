#include "server/commands/draws/treasures.h"

#include "game/config/spot.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/commands/world/changes.h"
#include "server/endings.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kActivity = 170, kWhole = 30, kMost = 50;                // kMost: celebrations
constexpr const char *kHunt = "treasureHunt", *kStored = "act_170_treasure";

void count(Player& player, const char* field, int64_t more) {
  Json hunt = player.world[kHunt];
  hunt.set(field, hunt[field].whole() + more);
  player.world.set(kHunt, hunt);
}

int64_t zealOf(const Json& lord) {                         // how many he would have after a day and a half
  constexpr int64_t kSpread = 37, kKinds = 34;             // a few have them all
  return lord["uid"].whole() * kSpread % kKinds;
}
int64_t foundBy(const Player& player, const Json& lord) {
  constexpr int64_t kLong = 36 * 3600;
  if (lord["uid"].whole() == player.uid) return player.world[kHunt]["treasure"].whole();
  const Json activity = activityOf(player, kActivity);
  const int64_t time = activity ? std::min(kLong, player.now() - activity["startts"].whole()) : kLong;
  return std::min(kWhole, zealOf(lord) * time / kLong);
}
bool hasAll(const Player& player) { return player.world[kHunt]["treasure"].whole() >= kWhole; }

// Who has found them all, in the order in which they did. His own place is his from then on.
Json ranking(const Player& player) {
  Json lords = Json::array(), all = Json::array();
  for (Json lord : people(player)) {
    lord.set("zeal", zealOf(lord));
    lords.add(lord);
  }
  rows::sort(lords, {{"zeal", Down}});
  int64_t rank = 0;
  for (const Json& lord : lords) {
    const int64_t found = foundBy(player, lord);
    if (found == 0) continue;
    if (found >= kWhole) ++rank;
    if (found >= kWhole && rank == player.world[kHunt]["place"].whole()) ++rank;
    all.add(Json::map(
        {{"rank", found >= kWhole ? rank : -1}, {"uid", lord["uid"]}, {"uname", lord["uname"]}, {"ustate", lord["ustate"]}, {"treasure", found}}));
  }
  return all;
}
int64_t ranked(const Json& rows) {
  return std::ranges::count_if(rows, [](const Json& row) { return row["rank"].whole() > 0; });
}

// Whoever finds them all lets everybody in his state celebrate once.
int64_t celebrationsLeft(const Player& player) {
  const Json hunt = player.world[kHunt], state = player.data("getPlayerInfo")["ustate"];
  int64_t earned = hunt["cheers"].whole() + (hasAll(player) ? 1 : 0);
  for (const Json& lord : people(player))
    if (lord["ustate"] == state && foundBy(player, lord) >= kWhole) ++earned;
  return std::max<int64_t>(0, std::min(earned, kMost) - hunt["done"].whole());
}

Json steps(const Player& player) { return placeRewards(player.world["huntSteps"]); }
Json info(Player& player) {
  const Json rows = ranking(player), places = steps(player);
  const int64_t others = ranked(rows), own = hasAll(player) ? player.world[kHunt]["place"].whole() : -1;
  int64_t open = 1;
  while (open <= places.size() && places.el(open)["max_rank"].whole() <= others) ++open;
  Json prizes = Json::array(), hunt = Json::map({{"cheers", celebrationsLeft(player)}});
  for (const char* field : {"treasure", "done", "rank_reward"}) hunt.set(field, player.world[kHunt][field].whole());
  for (const Json& prize : player.world["celebration"]) prizes.add(Json::map({{"reward", prize}}));
  return ok(hunt, prizes, places, rows, own, open, kMost);
}

Json celebrate(Player& player) {
  if (celebrationsLeft(player) == 0) return refuse("当前无法开启举国欢庆");
  count(player, "done", 1);
  return ok(draw(player, player.world["celebration"]).front().place);
}

Json claim(Player& player) {
  const Json step = stepAt(steps(player), player.world[kHunt]["place"].whole());
  if (!hasAll(player) || player.world[kHunt]["rank_reward"].flag() || !step) return refuse("无法领取");
  count(player, "rank_reward", 1);
  return ok(give(player, step["reward"]));
}

const Fresh fresh{kActivity, {kHunt}};
const RedSpot redSpot{
    kActivity, [](const Player& player) { return celebrationsLeft(player) > 0 || (hasAll(player) && !player.world[kHunt]["rank_reward"].flag()); }};
const Command replies[] = {{"getAct170Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct170Reward", [](Player& player, const Json&) { return celebrate(player); }},
                           {"gainAct170RankReward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace

bool huntsTreasures(const Player& player) { return static_cast<bool>(activityOf(player, kActivity)); }

void addTreasures(const Player& player, Json& castle) {
  if (huntsTreasures(player)) castle.set(kStored, foundBy(player, castle));
}

void findTreasure(Player& player) {
  if (!huntsTreasures(player) || hasAll(player)) return;
  count(player, "treasure", 1);
  if (hasAll(player)) count(player, "place", ranked(ranking(player)) + 1);
}

void robTreasure(Player& player, const Json& castle) {
  const int64_t stored = castle[kStored].whole();
  if (stored < 1 || stored >= kWhole) return;
  changeLand(player, Spot::of(castle["castle_id"]), Json::map({{kStored, stored - stored / 3 - 1}}));
  findTreasure(player);
}

}  // namespace server
