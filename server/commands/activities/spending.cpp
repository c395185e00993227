// Rewards for the gold that a player has spent: purse.cpp counts it.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/purse.h"

namespace {

constexpr int64_t kActivity = 124;
constexpr const char* kClaimed = "spendingClaimed";

// The wire's record of the ladder; an empty one when all has been claimed.
Json record(const Player& player) {
  const int64_t spent = player.world["goldSpent"].whole();
  const Json claimed = player.world[kClaimed];
  Json steps = Json::array(), reached = Json::array();
  for (const Json& step : player.world["ladders"][std::to_string(kActivity)]) {
    const int64_t id = steps.size() + 1;
    steps.add(Json::map({{"id", id}, {"gold", step.el(1)}, {"reward", step.el(2)}}));
    if (spent >= step.el(1).whole()) reached.add(id);
  }
  if (claimed.size() == steps.size()) return Json::map();
  return Json::map(
      {{"cfg", steps}, {"enable", reached}, {"received", claimed}, {"cost_gold", spent}, {"redspot", reached.size() > claimed.size() ? 1 : 0}});
}

Json claim(Player& player, int64_t id) {
  const Json before = record(player);
  if (!rows::has(before["enable"], id) || rows::has(before["received"], id)) return refuse("无法领取");
  Json claimed = player.world[kClaimed];
  claimed.add(id);
  player.world.set(kClaimed, claimed);
  const Json gain = give(player, rows::find(before["cfg"], "id", id)["reward"]);
  return ok(gain, record(player));
}

const RedSpot redSpot{kActivity, [](const Player& player) { return record(player)["redspot"].flag(); }};
const Command replies[] = {{"getAct124Info", [](Player& player, const Json&) { return ok(record(player)); }},
                           {"getAct124Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace
