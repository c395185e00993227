// Tasks and the rewards of levels: what is claimed, and what the player reports to have seen.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "server/commands/tasks/progress.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kMain = 0, kOfTheMap = 10;

// Everything about the finished task is read before endTask, because that call puts the next task
// in its place. A step that is not his or not done yields no guide row, so it is refused before
// anything changes.
Json claim(Player& player, int64_t step) {
  constexpr int64_t kFirst = 2;                            // his state was: he has it twice
  const Json guide = finishedTask(player, step);
  if (!guide) return refuse("任务尚未完成");
  const int64_t group = guide["gtype"].whole();
  // Only tasks of group 10 can pay twice, and only while their row in the task list has finished
  // at 2.
  const bool twice = group == kOfTheMap && rows::find(player.data("getAllTaskInfo"), "step", step)["finished"].whole() == kFirst;
  if (group != kMain && group != kOfTheMap) did(player, Deed::DidBranch);
  endTask(player, step);
  Json gains = give(player, guide["reward"]);
  // The second payment is a real second give, and its gains join the first ones so that the reply
  // lists both.
  if (twice)
    for (const Json& gain : give(player, guide["reward"])) gains.add(gain);
  return ok(gains);
}

Json rewardOf(int64_t level) { return ConfigData::find("lv_role", level)["reward"]; }      // nothing after the last

// levelReward is the lowest level whose reward he has not taken. Here it is only read; claimLevel
// moves it on.
Json nextLevel(const Player& player) {
  const int64_t next = player.world["levelReward"].whole();
  return ok(Json::map({{"nextStep", next}, {"reward", rewardOf(next)}}));
}

// Levels are claimed one by one and in order. At level 12 with levelReward 10 he can claim 10, 11
// and 12, then 13 is refused.
Json claimLevel(Player& player) {
  const int64_t next = player.world["levelReward"].whole();
  if (next > player.profile().level()) return refuse("主公等级不足");
  player.world.set("levelReward", next + 1);
  return ok(give(player, rewardOf(next)));
}

// Both reward commands end in claim, but the step is the second argument of one and the first of
// the other.
const Command replies[] = {
    {"getAllTaskInfo", [](Player& player, const Json&) { return ok(tasksOf(player)); }},
    {"getTaskReward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(2).whole()); }},
    {"getBranchTaskReward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }},
    {"finishSpecialTask",
     [](Player& player, const Json& arguments) {
       constexpr int kVisits[] = {100040, 100050, 100060, 100090};   // all else he has to do
       const int visit = arguments.el(1).as<int>();
       // The client alone reports these visits, so only the four listed numbers are recorded as
       // deeds. Any other is refused and leaves no trace.
       if (std::ranges::count(kVisits, visit) == 0) return refuse("任务尚未完成");
       did(player, visit);
       return ok();
     }},
    {"getNextLvTask", [](Player& player, const Json&) { return nextLevel(player); }},
    {"getLvTaskReward", [](Player& player, const Json&) { return claimLevel(player); }},
    {"getGameServerTimeAndZone",
     [](Player& player, const Json&) { return ok(Time::text(player.now(), "%Y-%m-%d %H:%M:%S"), 1000 * Time::zone(player.now()), player.now()); }},
};

}  // namespace
}  // namespace server
