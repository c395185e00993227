#include "game/player/task.h"

#include "engine/log.h"
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/pushes.h"
#include "game/platform/config.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"

namespace {

using namespace InfoType;
using EventCenter::dispatchEvent;

Json openTask(std::string_view field, int64_t value) {
  for (const Json& task : kept(TASK))
    if (task[field].whole() == value && !Task{task}.finished()) return task;
  return {};
}

void setTasks(const Reply& reply, const Json&) {           // those of the world stand apart
  constexpr int kOfTheWorld = 10;
  Json own = Json::array(), ofTheWorld = Json::array();
  for (const Json& task : reply.el(2)) (task["gtype"].whole() == kOfTheWorld ? ofTheWorld : own).add(task);
  changing(TASK) = own;
  changing(WORLD_MISSION) = ofTheWorld;
  dispatchEvent(EventName::WORLD_MISSION_UPD, ofTheWorld);
}
void setMission(const Reply& reply, const Json& mission) { changing(MISSION_STATE).set(mission.text(), reply.el(2).whole()); }

const Getters entry{{.type = TASK, .question = asks("getAllTaskInfo"), .store = setTasks},
                    {.type = NOTTASKGUIDE, .question = asks("getGuide2Step")},
                    {.type = MISSION_STATE,
                     .question = asksOf("checkGuideFinished"),
                     .store = setMission,
                     .parts = {{MISSION_STATE, 40}, {MISSION_STATE, 135}, {MISSION_STATE, 250}}}};

const Loads listening{Loads::START, [] {
                        session().on(EventName::UPD_TASK_INFO, [](const Json&) {
                          refetch(session(), {TASK}, [](bool ok) {
                            if (ok) dispatchEvent(EventName::NOW_UPD_YOUR_TASK, kept(TASK));
                          });
                        });
                      }};

}  // namespace

Json Task::guide() const { return ConfigData::find("guide", step()); }

std::string Task::text(std::string_view column) const {
  constexpr std::string_view kGame = "<game>";
  std::string all = tr(guide()[column].text());
  for (size_t at = 0; (at = all.find(kGame, at)) != all.npos;) all.replace(at, kGame.size(), Config::getGameName());
  return all;
}

bool Task::counts() const {
  constexpr int64_t kCounting[] = {1001, 1002};
  return std::ranges::count(kCounting, guide()["show_type"].whole()) > 0;
}

std::string Task::goal() const {                           // of "3|5" the second
  const std::vector<std::string> needed = fields(row["needValue"].text());
  return needed.empty() ? "" : needed[std::min<size_t>(1, needed.size() - 1)];
}

std::vector<Task> tasksInOrder() {
  std::vector<Task> all;
  for (const Json& row : kept(InfoType::TASK)) {
    const Task task{row};
    if (task.guide())
      all.push_back(task);
    else
      Log::once(fmt::format("the configuration knows no task {}", task.step()));
  }
  const auto place = [](const Task& task) { return std::tuple(!task.finished(), task.guide()["gtype"].whole(), task.step()); };
  std::ranges::stable_sort(all, {}, place);
  return all;
}

Json UinfoInterface::hasTaskByType(int type) { return openTask("type", type); }
Json UinfoInterface::hasTaskById(int step) { return openTask("step", step); }
