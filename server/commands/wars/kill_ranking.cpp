/*
 * Ranks the lords of the last capital war by their best hero and works out what each has earned. A
 * reward has two parts, one for the place in ranks() and one for the kills of all his heroes
 * together, and both killRank() and earnedBy() add them up. Nothing is stored: each call sorts the
 * heroes of the war's record anew.
 */
#include "server/commands/wars/kill_ranking.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/state/offices.h"
#include "server/commands/wars/capital_war.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

// By the place among the longest rows of beaten heroes, and by all that one's heroes have killed.
constexpr WarReward kPlaces[] = {{5000, 30}, {4500, 25}, {4000, 20}, {3500, 15}, {3200, 12}, {3000, 10}, {2800, 10}, {2600, 8}, {2400, 8}};
// For the tenth place and all after it.
constexpr WarReward kOthers{1000, 2};
struct Kills {
  int64_t from;
  WarReward reward;
};
constexpr Kills kKills[] = {{0, {}}, {10'000, {300, 2}}, {50'000, {600, 6}}, {100'000, {1200, 12}}, {200'000, {1800, 16}}, {500'000, {2600, 24}}};

// Takes the last row that starts at or below the kills: 60,000 gives the row of 50,000, and
// exactly 10,000 gives that of 10,000. The rows have to stay in rising order and begin with 0, or
// there may be none to step back to.
const Kills& reached(int64_t kills) { return *std::prev(std::ranges::upper_bound(kKills, kills, {}, &Kills::from)); }

Json ranks(const Player& player) {                         // of each lord the best hero
  Json heroes = capitalRecord(player)["heroes"], all = Json::array();
  rows::sort(heroes, {{"best", Down}, {"kills", Down}});
  for (const Json& hero : heroes) {
    // The heroes come best first, so the first one of a lord is the one that counts and his others
    // are passed over.
    if (hero["best"].whole() == 0 || rows::find(all, "uid", hero["uid"].whole())) continue;
    const auto place = static_cast<size_t>(all.size());
    const WarReward& reward = place < std::size(kPlaces) ? kPlaces[place] : kOthers;
    all.add(Json::map({{"rank", all.size() + 1},
                       {"score", reward.points},
                       {"imperial_jade_seal_fragment", reward.fragments},
                       {"ustate", hero["state"]},
                       {"uname", hero["uname"]},
                       {"uid", hero["uid"]},
                       {"h_id", hero["h_id"]},
                       {"hid", hero["h_id"]},
                       {"kill_count", hero["best"]}}));
  }
  return all;
}

int64_t killsOf(const Player& player, int64_t lord) {
  int64_t kills = 0;
  for (const Json& hero : capitalRecord(player)["heroes"])
    if (hero["uid"].whole() == lord) kills += hero["kills"].whole();
  return kills;
}

Json killRank(const Player& player) {
  constexpr int64_t kShown = 9;
  const Json all = ranks(player), own = rows::find(all, "uid", player.uid);
  const int64_t rank = own["rank"].whole(), forPlace = own["imperial_jade_seal_fragment"].whole(), kills = killsOf(player, player.uid);
  Json best = Json::array();
  for (int64_t place = 1; place <= std::min(kShown, all.size()); ++place) best.add(all.el(place));
  // In the highest row next is the same as now, so nothing is read past the end of the table.
  const Kills &now = reached(kills), &next = &now == std::prev(std::end(kKills)) ? now : *std::next(&now);
  return ok(best, Json(), Json(), Json(), rank, player.world["warPoints"], own, rank ? all.el(rank - 1) : Json(), rank ? all.el(rank + 1) : Json(),
            kills, now.reward.points, next.from, next.reward.points, piecesOf(player, forPlace + now.reward.fragments),
            piecesOf(player, forPlace + next.reward.fragments), held(player, JADE_SEAL));
}

const Command reply{"getHeroKillRank", [](Player& player, const Json&) { return killRank(player); }};

}  // namespace

// The second place with 60,000 kills earns 4500 + 600 points and 25 + 6 fragments. These aren't
// doubled for a king yet; that is left to piecesOf().
WarReward earnedBy(const Player& player, int64_t lord) {
  const Json own = rows::find(ranks(player), "uid", lord);
  const int64_t kills = killsOf(player, lord);
  const WarReward& forKills = reached(kills).reward;
  return {own["score"].whole() + forKills.points, own["imperial_jade_seal_fragment"].whole() + forKills.fragments, kills, own["rank"].whole()};
}

int64_t piecesOf(const Player& player, int64_t pieces) {
  const bool isSeasonsKing = isImperial(stateOf(player)) && player.profile().post() == Post::King;
  return (isSeasonsKing ? 2 : 1) * pieces;
}

}  // namespace server
