// Three tasks of the state each day, and in the imperial season the steps of one long task.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/commands/state/season.h"
#include "server/commands/tasks/progress.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kRecord = "stateTasks";              // of today: which three, what he had done before, what he has claimed
constexpr const char* kTold = "toldStateTasks";            // how far he is, as his client knows it
constexpr int64_t kDay = 86400, kFirstStep = 11, kSteps = 5, kSeason = 10000;

struct Task {
  int64_t id;                                              // of cfg_state_task
  int64_t (*done)(const Player&);
  bool today;                                              // its count is of the day already
};
constexpr Task kTasks[] = {{1, [](const Player& player) { return didInAll(player, Deed::BeatBandits); }, false},
                           {2, [](const Player& player) { return ownToday(player, Service::Building); }, true},
                           {3, [](const Player& player) { return didInAll(player, Deed::Gathered); }, false},
                           {5, [](const Player& player) { return ownToday(player, Service::StateWar) + ownToday(player, Service::CityWar); }, true},
                           {6, [](const Player& player) { return didInAll(player, Deed::Recruited); }, false}};

std::string rewardOf(const Player& player, int64_t id, bool scores) {
  const Json row = ConfigData::find("state_task", id);
  const std::vector<std::string> byLevel = fields(row["resource"].text(), ';');
  const int64_t level = stateRecord(player, stateOf(player))["lv"].whole() - row["min_lv"].whole();
  return byLevel.at(static_cast<size_t>(std::clamp<int64_t>(level, 0, std::ssize(byLevel) - 1))) + (scores && countsPoints(player) ? ",76|1" : "");
}

bool scores(const Json& record, int64_t id) { return id >= kFirstStep || id == record["of"].el(1).whole(); }

int64_t countOf(const Player& player, const Json& record, int64_t id) {
  if (id >= kFirstStep) return countOf(player, record, 1) + countOf(player, record, 5);         // all that he has fought
  return std::ranges::find(kTasks, id, &Task::id)->done(player) - record["before"][std::to_string(id)].whole();
}

// Of the day that is over. What has come since he was told counts, too: a war may be fought when he has gone.
std::vector<std::string> unclaimed(Player& player) {
  const Json record = player.world[kRecord];
  const auto done = [&](int64_t id) {
    const int64_t before = std::exchange(player.moment, Time::nextMidnight(record["day"].whole()) - 1);
    const int64_t count = countOf(player, record, id);
    player.moment = before;
    return count;
  };
  std::vector<std::string> all;
  for (const Json& task : player.world[kTold]) {
    const int64_t id = task["taskid"].whole();
    if (!task["get_reward"].flag() && std::max(task["count"].whole(), done(id)) >= ConfigData::find("state_task", id)["count"].whole())
      all.push_back(rewardOf(player, id, scores(record, id)));
  }
  return all;
}

Json taskRecord(Player& player) {                          // of today
  constexpr int64_t kADay = 3;
  const int64_t today = Time::midnight(player.now());
  if (const Json record = player.world[kRecord]; Time::midnight(record["day"].whole()) == today) return record;
  Json of = Json::array(), before = Json::map();
  for (int64_t place = 0; place < kADay; ++place) of.add(kTasks[((today + kDay / 2) / kDay + place) % std::ssize(kTasks)].id);
  for (const Task& task : kTasks)
    if (!task.today) before.set(std::to_string(task.id), task.done(player));
  const std::vector<std::string> rest = unclaimed(player);
  player.world.set(kRecord, Json::map({{"day", today}, {"of", of}, {"before", before}, {"taken", Json::array()}}));
  sendGift(player, "国家任务", "昨日已完成的国家任务，主公尚未领取的奖励已随信送到，请主公收下。", together(rest));
  return player.world[kRecord];
}

Json tasks(Player& player) {
  constexpr int64_t kScores = 10;                          // left for him today
  const Json record = taskRecord(player);
  Json all = Json::array(), progress = Json::array();
  const auto add = [&](int64_t id, int64_t type) {
    all.add(Json::map({{"taskid", id}, {"type", type}, {"is_score", scores(record, id) ? 1 : 0}}));
    progress.add(Json::map({{"taskid", id}, {"count", countOf(player, record, id)}, {"get_reward", rows::has(record["taken"], id) ? 1 : 0}}));
  };
  for (const Json& id : record["of"]) add(id.whole(), id.whole());
  if (isImperial(stateOf(player)))
    for (int64_t id = kFirstStep; id < kFirstStep + kSteps; ++id) add(id, kSeason);        // of one kind: his client names the next one
  return ok(all, progress, Json::map({{"0", nextHour(player.now(), 0)}}), kScores);
}

Json claim(Player& player, int64_t id) {
  const Json record = taskRecord(player);
  const Json asked = tasks(player), task = rows::find(asked.el(2), "taskid", id), row = ConfigData::find("state_task", id);
  if (!task || countOf(player, record, id) < row["count"].whole()) return refuse("任务尚未完成");
  if (rows::has(record["taken"], id)) return refuse("奖励已领取");
  player.change(fmt::format("{}/taken", kRecord), [&](Json& taken) { taken.add(id); });
  return ok(give(player, rewardOf(player, id, task["is_score"].flag())));
}

const Command replies[] = {{"getStateTaskInfo", [](Player& player, const Json&) { return tasks(player); }},
                           {"getStateTaskReward", [](Player& player, const Json& arguments) { return claim(player, arguments.el(1).whole()); }}};

}  // namespace

void followStateTasks(Player& player) {
  if (!player.world[kRecord]) return;                      // he hasn't asked yet
  const Json now = tasks(player).el(3);
  if (now == player.world[kTold]) return;
  if (player.world[kTold]) player.push(EventName::PUSH_STATE_TASK_UPDATE, 1);
  player.world.set(kTold, now);
}

}  // namespace server
