// Tasks of war: two of them earn a robe.
#include "server/activities.h"
#include "server/ladder.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kTaken = "robeTaken";
using enum StepStatus::Id;

Json tasks(const Player& player) {
  Json all = Json::array();
  for (const Json& task : player.world["robeTasks"]) {
    const int64_t done = task.el(3).whole(), need = task.el(4).whole();
    all.add(Json::map({{"id", all.size() + 1},
                       {"desc_type", task.el(1)},
                       {"require_do", task.el(2)},
                       {"do_count", done},
                       {"need_count", need},
                       {"finish", done >= need ? 1 : 0}}));
  }
  return all;
}
StepStatus::Id statusOf(const Player& player) {
  constexpr int64_t kNeeded = 2;
  if (player.world[kTaken].flag()) return Taken;
  const Json all = tasks(player);
  return std::ranges::count_if(all, [](const Json& task) { return task["finish"].flag(); }) >= kNeeded ? Ready : Open;
}

Json claim(Player& player) {
  if (statusOf(player) != Ready) return refuse("未达成领取条件");
  player.world.set(kTaken, 1);
  return ok(give(player, player.world["robeReward"]));
}

const RedSpot redSpot{138, [](const Player& player) { return statusOf(player) == Ready; }};
const Command replies[] = {{"getAct138Info", [](Player& player, const Json&) { return ok(tasks(player), statusOf(player)); }},
                           {"getAct138Reward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace
}  // namespace server
