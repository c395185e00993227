#include "server/commands/draws/treasures.h"

#include "game/config/spot.h"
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

int64_t foundBy(const Player& player, int64_t uid) {
  constexpr int64_t kSpread = 37, kKinds = 34;             // a few of the others have them all
  return uid == player.uid ? player.world[kHunt]["treasure"].whole() : std::min(kWhole, uid * kSpread % kKinds);
}

// Who has found them all, in the order in which they did; he comes after all others.
Json ranking(const Player& player) {
  Json all = Json::array();
  int64_t rank = 0;
  for (const Json& lord : people(player)) {
    const int64_t found = foundBy(player, lord["uid"].whole());
    if (found == 0) continue;
    all.add(Json::map(
        {{"rank", found >= kWhole ? ++rank : -1}, {"uid", lord["uid"]}, {"uname", lord["uname"]}, {"ustate", lord["ustate"]}, {"treasure", found}}));
  }
  return all;
}
int64_t ranked(const Json& rows) {
  return std::ranges::count_if(rows, [](const Json& row) { return row["rank"].whole() > 0; });
}

Json steps(const Player& player) { return placeRewards(player.world["huntSteps"]); }
Json stepAt(const Player& player, int64_t rank) {
  for (const Json& step : steps(player))
    if (rank <= step["max_rank"].whole()) return step;
  return {};
}

Json info(Player& player) {
  const Json rows = ranking(player), places = steps(player);
  const int64_t others = ranked(rows), own = foundBy(player, player.uid) >= kWhole ? others + 1 : -1;
  int64_t open = 1;
  while (open <= places.size() && places.el(open)["max_rank"].whole() <= others) ++open;
  Json prizes = Json::array();
  for (const Json& prize : player.world["celebration"]) prizes.add(Json::map({{"reward", prize}}));
  return ok(player.world[kHunt], prizes, places, rows, own, open, kMost);
}

Json celebrate(Player& player) {
  if (player.world[kHunt]["cheers"].whole() <= 0 || player.world[kHunt]["done"].whole() >= kMost) return refuse("当前无法开启举国欢庆");
  count(player, "cheers", -1);
  count(player, "done", 1);
  return ok(draw(player, player.world["celebration"]).front().place);
}

Json claim(Player& player) {
  const Json step = stepAt(player, ranked(ranking(player)) + 1);
  if (foundBy(player, player.uid) < kWhole || player.world[kHunt]["rank_reward"].flag() || !step) return refuse("无法领取");
  count(player, "rank_reward", 1);
  return ok(give(player, step["reward"]));
}

const Fresh fresh{kActivity, {kHunt}};
const RedSpot redSpot{kActivity, [](const Player& player) {
                        const Json hunt = player.world[kHunt];
                        return hunt["cheers"].whole() > 0 || (hunt["treasure"].whole() >= kWhole && !hunt["rank_reward"].flag());
                      }};
const Command replies[] = {{"getAct170Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct170Reward", [](Player& player, const Json&) { return celebrate(player); }},
                           {"gainAct170RankReward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace

bool huntsTreasures(const Player& player) { return static_cast<bool>(activityOf(player, kActivity)); }

void addTreasures(const Player& player, Json& castle) {
  if (huntsTreasures(player)) castle.set(kStored, foundBy(player, castle["uid"].whole()));
}

void findTreasure(Player& player) {
  if (!huntsTreasures(player) || foundBy(player, player.uid) >= kWhole) return;
  count(player, "treasure", 1);
  if (foundBy(player, player.uid) == kWhole) count(player, "cheers", 1);   // for him as for everybody in his state
}

void robTreasure(Player& player, const Json& castle) {
  const int64_t stored = castle[kStored].whole();
  if (stored < 1 || stored >= kWhole) return;
  changeLand(player, Spot::of(castle["castle_id"]), Json::map({{kStored, stored - stored / 3 - 1}}));
  findTreasure(player);
}

}  // namespace server
