// A reward for each level of the palace; the wire names them by that level.
#include "game/config/ids.h"
#include "server/activities.h"
#include "server/ladder.h"

namespace server {
namespace {

// Tells a client which steps of the palace ladder are reached and which are taken, and pays out
// the one that it names by level. A claim answers with the new state as well, so the client need
// not ask again.
const Ladder ladder{112, "主城升级", [](const Player& player) { return player.levelOf(BuildingType::PALACE); }};

Json info(const Player& player) {
  Json steps = Json::array(), enabled = Json::array(), received = Json::array();
  for (const LadderStep& step : ladder.steps(player)) {
    steps.add(Json::map({{"mainlv", step.need}, {"items", step.reward}}));
    if (step.isReached) enabled.add(step.need);
    if (step.isTaken) received.add(step.need);
  }
  if (ladder.hasAll(player)) return Json::map();
  // This relies on taken steps being among the reached ones: with levels 5 and 10 reached and 5
  // taken, 2 > 1 lights the spot.
  return Json::map({{"cfg", steps}, {"enable", enabled}, {"received", received}, {"redspot", enabled.size() > received.size() ? 1 : 0}});
}

Json claim(Player& player, int64_t level) {
  // The ladder claims by step id, so the level is first matched to its step. An unknown level and
  // a failed claim end in the same refusal.
  for (const LadderStep& step : ladder.steps(player))
    if (step.need == level)
      if (const Json gain = ladder.claim(player, step.id)) return ok(gain, info(player));
  return refuse("无法领取");
}

const Finished finished{112, [](const Player& player) { return ladder.hasAll(player); }};
const Command replies[] = {{"getAct112Info", [](Player& player, const Json&) { return ok(info(player)); }},
                           {"getAct112Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
