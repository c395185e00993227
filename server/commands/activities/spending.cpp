// Rewards for the gold that a player has spent: purse.cpp counts it.
#include "server/ladder.h"

namespace {

const Ladder ladder{124, [](const Player& player) { return player.world["goldSpent"].whole(); }};

// The wire's record of the ladder; an empty one when all has been claimed.
Json record(const Player& player) {
  Json steps = Json::array(), reached = Json::array(), claimed = Json::array();
  for (const LadderStep& step : ladder.steps(player)) {
    steps.add(Json::map({{"id", step.id}, {"gold", step.need}, {"reward", step.reward}}));
    if (step.isReached) reached.add(step.id);
    if (step.isTaken) claimed.add(step.id);
  }
  if (claimed.size() == steps.size()) return Json::map();
  return Json::map({{"cfg", steps},
                    {"enable", reached},
                    {"received", claimed},
                    {"cost_gold", ladder.have(player)},
                    {"redspot", reached.size() > claimed.size() ? 1 : 0}});
}

Json claim(Player& player, int64_t step) {
  const Json gain = ladder.claim(player, step);
  return gain ? ok(gain, record(player)) : refuse("无法领取");
}

const Command replies[] = {{"getAct124Info", [](Player& player, const Json&) { return ok(record(player)); }},
                           {"getAct124Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace
