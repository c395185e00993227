// Eight red packets: gold recharged, or spent in the festival, earns draws; each opens one that is still closed.
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kRecharge = 167, kFestival = 606, kPackets = 8;
// Totals, not amounts to be added up: each one reached earns one draw. There are as many steps as
// packets, and open() depends on that.
constexpr int64_t kSteps[kPackets] = {100, 300, 680, 1280, 2000, 3000, 5000, 8000};

int64_t progressOf(const Player& player, int64_t activity) {
  // Each activity has its own measure: what was charged for the one, gold that was paid for the
  // other.
  return activity == kRecharge ? doneIn(player, activity, Deed::Charged) : doneIn(player, activity, Deed::Paid, GOLD);
}
Json openedOf(const Player& player, int64_t activity) { return player.world["packetsOpened"][std::to_string(activity)]; }
// Steps reached, less packets opened: with a progress of 700 the steps 100, 300 and 680 count, and
// with one packet open 2 draws are left.
int64_t drawsOf(const Player& player, int64_t activity) {
  const int64_t progress = progressOf(player, activity);
  return std::ranges::count_if(kSteps, [progress](int64_t step) { return step <= progress; }) - openedOf(player, activity).size();
}
bool isOpen(const Player& player, int64_t activity, int64_t place) { return rows::has(openedOf(player, activity), place); }

Json info(const Player& player, int64_t activity) {
  constexpr int64_t kGrand = 100;                          // gold
  Json packets = Json::array(), steps = Json::array(), opened = Json::array();
  // The second field of the reward text decides whether a packet is shown as grand; exactly 100 is
  // not enough.
  for (const Json& reward : player.world["packets"])
    packets.add(Json::map({{"grand", numbers(reward.text(), '|')[1] > kGrand ? 1 : 0}, {"reward", reward}}));
  for (const int64_t step : kSteps) steps.add(Json::map({{"charge", step}}));
  // One flag for each place in order, as the client expects a full row and not a list of places.
  for (int64_t place = 1; place <= kPackets; ++place) opened.add(isOpen(player, activity, place) ? 1 : 0);
  return ok(packets, steps, opened, progressOf(player, activity));
}

std::vector<int64_t> closedOf(const Player& player, int64_t activity) {    // in any order
  std::vector<int64_t> closed;
  for (int64_t place = 1; place <= kPackets; ++place)
    if (!isOpen(player, activity, place)) closed.push_back(place);
  shuffle(closed);
  return closed;
}

Json open(Player& player, int64_t activity) {
  if (drawsOf(player, activity) <= 0) return refuse("当前没有可抽取次数");
  // There is a closed packet here: a draw left means that fewer packets are open than the eight
  // steps allow. The list is shuffled, so its front is a random pick.
  const int64_t place = closedOf(player, activity).front();
  // Both activities share the packets and their rewards, but what is open is kept apart for each.
  player.change(fmt::format("packetsOpened/{}", activity), [&](Json& opened) { opened.add(place); });
  return ok(place, give(player, player.world["packets"].el(place)));
}

// Picks as open() would, for the draws that are left, but without marking a packet or giving
// anything. Since nothing is marked, drawsOf() stays the same throughout the loop. The activity is
// a template argument so that the table below can hold a plain function of the player.
template <int64_t activity> std::vector<std::string> rest(const Player& player) {
  std::vector<std::string> rewards;
  for (const int64_t place : closedOf(player, activity))
    if (std::ssize(rewards) < drawsOf(player, activity)) rewards.push_back(player.world["packets"].el(place).text());
  return rewards;
}

const Unclaimed unclaimed[] = {{kRecharge, "充值领红包", rest<kRecharge>}, {kFestival, "红包", rest<kFestival>}};
// The paths must match the one that open() writes to, or packets of an earlier run would count
// against the new draws.
const Fresh fresh[] = {{kRecharge, {"packetsOpened/167"}}, {kFestival, {"packetsOpened/606"}}};
const RedSpot redSpots[] = {{kRecharge, [](const Player& player) { return drawsOf(player, kRecharge) > 0; }},
                            {kFestival, [](const Player& player) { return drawsOf(player, kFestival) > 0; }}};
const Command replies[] = {{"getAct167Info", [](Player& player, const Json&) { return info(player, kRecharge); }},
                           {"getAct606Info", [](Player& player, const Json&) { return info(player, kFestival); }},
                           {"doAct167", [](Player& player, const Json&) { return open(player, kRecharge); }},
                           {"doAct606", [](Player& player, const Json&) { return open(player, kFestival); }}};

}  // namespace
}  // namespace server
