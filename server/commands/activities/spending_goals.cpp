// Something back for what a lord spends in one part of the game: purse.cpp counts it by its command.
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/ladder.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kPacks = 8;                              // a fifth of their price comes back
constexpr const char *kTaken = "spendingGoalsTaken", *kReturned = "packsReturned";           // kReturned: the gold for which he has claimed
using enum StepStatus::Id;

Json goals(const Player& player) {
  Json all = Json::array();
  for (const Json& goal : player.world["spendingGoals"]) {
    int64_t spent = 0;
    for (const std::string& command : fields(goal.el(3).text(), ',')) spent += player.world["goldSpentOn"][command].whole();
    const bool isRebate = goal.el(1).whole() == kPacks;
    const StepStatus::Id status = rows::has(player.world[kTaken], goal.el(1).whole()) ? Taken : spent >= goal.el(4).whole() ? Ready : Open;
    all.add(Json::map({{"task", goal.el(1)},
                       {"desc1", goal.el(2)},
                       {"cost", spent},
                       {"cost_config", goal.el(4)},
                       {"gain", status},
                       {"reward", isRebate ? Json(fmt::format("10|{}", spent / 5)) : goal.el(5)}}));
  }
  return all;
}

Json claim(Player& player, int64_t kind) {
  const Json goal = rows::find(goals(player), "task", kind);
  if (goal["gain"].whole() != Ready) return refuse("无法领取");
  player.change(kTaken, [&](Json& taken) { taken.add(kind); });
  if (kind == kPacks) player.world.set(kReturned, goal["cost"]);
  give(player, goal["reward"]);
  return ok(goal["reward"]);
}

const Unclaimed rest{182, "消费返利", [](const Player& player) {
                       std::vector<std::string> rewards;
                       for (const Json& goal : goals(player)) {
                         const int64_t later = goal["cost"].whole() - player.world[kReturned].whole();
                         if (goal["gain"].whole() == Ready)
                           rewards.push_back(goal["reward"].text());
                         else if (goal["task"].whole() == kPacks && goal["gain"].whole() == Taken && later >= 5)
                           rewards.push_back(fmt::format("10|{}", later / 5));   // packs that he has bought after he had claimed earn the same
                       }
                       return rewards;
                     }};

const Fresh fresh{182, {kTaken, kReturned, "goldSpentOn"}};
const RedSpot redSpot{182, [](const Player& player) { return static_cast<bool>(rows::find(goals(player), "gain", Ready)); }};
const Command replies[] = {{"getAct182Info", [](Player& player, const Json&) { return ok(goals(player)); }},
                           {"gainAct182Reward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
