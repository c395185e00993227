// The tasks of the player's state, and which of them the main screen shows.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/state/season.h"
#include "game/state/state_info.h"

namespace {

constexpr double kTurn = 10;                               // seconds that the main screen shows one task

// The reply of requestTaskInfo replaces these together. A claim changes only progress, so tasks
// and progress are joined by taskid whenever a task is read.
struct State {
  Scope& session;
  Json tasks{}, progress = Json::array(), next{};          // next: when there are new ones, or that for each kind
  int64_t leftScore = 0;
  size_t shown = 0;                                        // the place of the open task on the main screen, from 1
  bool turning = false;
  Scope turns{};
};
SessionState<State> my;

// The resource field holds reward tables split by ';', one for each state level from min_lv up.
// With min_lv 3 and three tables, level 4 gives index 1 and so the second table, while level 6
// gives index 3, which is outside the list and takes the last one.
Items rewardOf(const Json& task, const Json& row, bool isDaily) {
  const std::vector<std::string> byLevel = fields(row["resource"].text(), ';');
  const int64_t level = StateInfo::getStateLv() - row["min_lv"].whole();
  Items reward;
  if (!byLevel.empty()) reward = getRewardTable(level >= 0 && level < std::ssize(byLevel) ? byLevel[level] : byLevel.back());
  // A daily task that scores shows its season point at all times, another one only while leftScore
  // isn't used up.
  if (task["is_score"].whole() == 1 && (isDaily || my->leftScore != 0)) reward.push_back({SEASON_POINTS, 1});
  return reward;
}

// Joins three sources by the task's id: the server's entry, the configured row and the player's
// own progress. The reward is read last because it needs the row and isDaily().
StateTask read(const Json& task) {
  StateTask read;
  read.id = task["taskid"].as<int>();
  read.type = task["type"].whole();
  read.row = ConfigData::row("state_task", read.id);
  const Json mine = rows::find(my->progress, "taskid", read.id);
  read.have = mine["count"].whole();
  read.need = read.row["count"].whole();
  read.claim = claimOf(mine["get_reward"].whole() == 1, read.have >= read.need);
  read.reward = rewardOf(task, read.row, read.isDaily());
  return read;
}

// Reads every task afresh on each call, so a change of progress or season shows at once. Daily
// tasks are left out while the season is in balance. The filter runs in the order of the server's
// list, at most once for each task, and getTaskByStatus relies on that because its filter
// remembers what it has seen.
template <class F> std::vector<StateTask> tasksWhere(F wanted) {
  const bool counting = currentSeason().inBalance;
  std::vector<StateTask> all;
  for (const Json& task : my->tasks)
    if (StateTask each = read(task); !(each.isDaily() && counting) && wanted(each)) all.push_back(std::move(each));
  return all;
}

void stopTurns() {
  my->turning = false;
  my->turns.end();
}
// Each reply calls this, so the flag keeps a second timer from joining the first and turning the
// tasks too fast.
void startTurns() {
  if (!std::exchange(my->turning, true)) my->turns.every(kTurn, StateInfo::checkTaskRedPoint);
}

// The task that the main screen shows next: what can be claimed, else the open ones by turns.
Json nextShown(const std::vector<StateTask>& ready) {
  if (!ready.empty()) return ready.front().id;
  const std::vector<StateTask> open = StateInfo::getTaskByStatus(Claim::Open);
  if (open.empty()) return {};
  // Steps on and wraps: with three open tasks the place goes 1, 2, 3, 1. If the list has shrunk to
  // two while the place is 3, it starts again at 1, so the index below stays inside the list.
  my->shown = my->shown < open.size() ? my->shown + 1 : 1;
  return open[my->shown - 1].id;
}

const Loads entry{Loads::ENTRY, StateInfo::requestTaskInfo};
// What a push carries is ignored; each of these events just asks for the whole list again.
const Loads listening{Loads::START, [] {
                        my->session.on({EventName::PUSH_STATE_TASK_UPDATE, EventName::PUSH_STATE_TASK_CHANGE, EventName::PROCESS_ACTIVE},
                                       [](const Json&) { StateInfo::requestTaskInfo(); });
                      }};

}  // namespace

// The bars split the text into three runs, one for each colour: a task "Harvest" with 3 of 5 gives
// "Harvest(", "3" and "/5)", so the count alone can stand out.
Runs StateTask::line(std::initializer_list<Color> colors, float size) const {
  return runs("{1}(|{2}|/{3})", colors, {row["name"], have, need}, size);
}

void StateInfo::requestTaskInfo() {
  if (!kept(InfoType::STATE) || !checkOpen(StateBtnType::TASK).isOpen()) return;
  ask(my->session, Request("getStateTaskInfo").wait(Wait::Quiet), [](const Reply& reply) {
    my->tasks = reply.el(2);
    my->progress = reply.el(3);
    my->next = reply.el(4);
    my->leftScore = reply.el(5).whole();
    // Must come before checkTaskRedPoint, which stops the timer again if there is no task to show.
    startTurns();
    EventCenter::dispatchEvent(EventName::REFRESH_STATE_TASK_VIEW);
    checkTaskRedPoint();
  });
}

std::vector<StateTask> StateInfo::getStateBaseTaskInfo() {
  std::vector<StateTask> all = tasksWhere([](const StateTask& task) { return !task.isDaily(); });
  std::ranges::sort(all, readyFirst);
  return all;
}

std::vector<StateTask> StateInfo::getStateDailyTaskInfo() {
  std::vector<StateTask> all = tasksWhere([](const StateTask& task) { return task.isDaily(); });
  // Equal values keep the order of the server's list. The task board numbers its steps in this
  // order.
  std::ranges::stable_sort(all, {}, [](const StateTask& task) { return task.row["value"].whole(); });
  return all;
}

// Gives at most one task of each type, the first in the list with that status. A type is noted
// only on a match, so a claimed task doesn't hide the next open one of its type.
std::vector<StateTask> StateInfo::getTaskByStatus(Claim claim) {
  std::vector<int64_t> types;
  return tasksWhere([&](const StateTask& task) {
    if (task.claim != claim || std::ranges::count(types, task.type)) return false;
    types.push_back(task.type);
    return true;
  });
}

std::optional<StateTask> StateInfo::getTask(int id) {
  const std::vector<StateTask> found = tasksWhere([id](const StateTask& task) { return task.id == id; });
  return found.empty() ? std::nullopt : std::optional(found.front());
}

// The count of the first daily task stands for all of them; the board measures every step against
// it.
int64_t StateInfo::getDailyProgress() {
  const std::vector<StateTask> daily = tasksWhere([](const StateTask& task) { return task.isDaily(); });
  return daily.empty() ? 0 : daily.front().have;
}

// The time may stand alone or under the key "0" of a map. Once it has passed, the result is
// negative until a new reply comes, so a caller must clamp it; 0 also means that no time is known.
int64_t StateInfo::getBaseTaskLeftTime() {
  const int64_t next = (my->next.kind() == Json::Kind::Map ? my->next["0"] : my->next).whole();
  return next ? next - getSvcTime() : 0;
}

void StateInfo::requestClaimTask(Scope& scope, int task, std::function<void(bool ok)> then) {
  const auto take = [task](const Reply& reply) {
    Json mine = rows::find(my->progress, "taskid", task);
    mine.set("taskid", task);
    mine.set("get_reward", 1);
    // The row is changed as a copy and put back. The taskid is set on it too, so a task without
    // progress so far can still be found by it later.
    rows::put(my->progress, "taskid", mine);
    addItems(getRewardTable(reply.el(2)));
    // Runs after the task is marked as taken, otherwise it would still count as ready here.
    checkTaskRedPoint();
  };
  const auto ended = [then](bool ok) {
    // Calling an empty std::function throws, and a caller may pass none.
    if (then) then(ok);
  };
  ask(scope, Request("getStateTaskReward", task).store(take).ended(ended),
      [](const Reply& reply) { UICommon::showItemClaimOneByOne(getRewardTable(reply.el(2)), {0, 44}); });
}

void StateInfo::checkTaskRedPoint() {
  const std::vector<StateTask> ready = getTaskByStatus(Claim::Ready);
  // Each call moves the open tasks on by one place, whether it comes from the timer, a reply or a
  // claim.
  const Json shown = nextShown(ready);
  // The timer starts again with the next reply of requestTaskInfo. The update below goes out even
  // when there is nothing to show.
  if (!shown) stopTurns();
  EventCenter::dispatchEvent(EventName::ON_STATE_TASK_UPDATED, shown);
  EventCenter::dispatchEvent(EventName::STATE_RED_POINT, Json::map({{"type", RED_POINT_TYPE::RED_STATE_TASK}, {"hasRed", !ready.empty()}}));
}
