/*
 * Holds the rules of towns: who may be lord and for how long, how many soldiers are there, and
 * what a town yields. No count of soldiers is stored; it follows from the level and the time of
 * the last repair, and reinforcing moves that time forward. Terms and yields without a record are
 * derived from a lot of the spot, so the same town gives the same result each time.
 */
#include "server/commands/world/towns.h"

#include "game/config/ids.h"
#include "game/world/terrain.h"
#include "server/changes.h"

namespace server {
namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kLoss = 2, kMostLost = 40;               // percent: raids cost some each hour, until somebody repairs the walls

}  // namespace

bool takesLord(const Land& town) { return town.type() == LandType::TOWN || town.type() == LandType::FAMOUS; }
bool isHis(const Player& player, const Land& town) { return town.state() > 0 && town.state() == player.profile().state(); }
bool hasLord(const Land& town) {
  constexpr int64_t kStates = 10;                          // their numbers are lower
  return town.row["cqr_uid"].whole() >= kStates;
}

int64_t termOf(const Json& kept) {                         // older games only know when he had it rebuilt, if at all
  if (!kept["cqr_uid"]) return 0;
  if (const Json end = kept["term_ts"]) return end.whole();
  return kept["repaired"].flag() ? kept["repaired"].whole() + kLordsTerm : 0;
}

Term usualTerm(Spot town, int64_t now) {
  // With an offset of 500000 and now at 1000000, the number is 1500000 / 864000 = 1, which is odd,
  // so a lord is there until 2 * 864000 - 500000 = 1228000.
  const auto offset = static_cast<int64_t>(lotOf(town, 13) * static_cast<float>(2 * kLordsTerm));
  const int64_t number = (now + offset) / kLordsTerm;
  return {(number + 1) * kLordsTerm - offset, number % 2 == 0};
}

int64_t townLevel(const Land& town) { return std::max<int64_t>(1, town.row["land_lv"].whole()); }
int64_t townSoldiers(const Land& town) { return townLevel(town) * 2000; }
int64_t townSoldiersNow(const Player& player, const Land& town) {
  const int64_t hours = (player.now() - town.row["repaired"].whole()) / kHour;
  // Level 5 has 10000 soldiers; seven hours cost 14 percent and leave 8600. From 20 hours on it
  // stays at 6000.
  return townSoldiers(town) * (100 - std::min(kMostLost, hours * kLoss)) / 100;
}

bool lacksSoldiers(const Player& player, const Land& town) { return townSoldiersNow(player, town) < townSoldiers(town); }
int64_t reinforcement(const Land& town) { return townSoldiers(town) * kLoss / 100; }
void reinforce(Player& player, const Land& town) {
  // Older times count as 20 hours ago, or an hour more would change nothing in a long neglected
  // town.
  const int64_t longest = player.now() - kMostLost / kLoss * kHour;
  keepTown(player, town.spot(), Json::map({{"repaired", std::max(longest, town.row["repaired"].whole()) + kHour}}));
}

std::string yieldOf(const Land& town) {                    // plans for fields, and something for the road
  const int64_t level = townLevel(town), plan = std::min<int64_t>(5, level / 4);
  const auto kind = static_cast<int64_t>(lotOf(town.spot(), 12) * 4);
  // A lot of 0.5 at level 10 gives kind 2 and plan 2: "30019,30027,11005,10003".
  return fmt::format("{},{},{},{}", 30001 + kind * 8 + plan, 30001 + (kind + 1) % 4 * 8 + plan, level > 9 ? 11005 : 11004, 10001 + kind);
}

}  // namespace server
