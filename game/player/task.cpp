#include "game/player/task.h"

#include <set>

#include "engine/log.h"
#include "game/config/config_data.h"
#include "game/core/texts.h"
#include "game/platform/config.h"
#include "game/player/uinfo.h"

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
  for (const Json& row : Uinfo::getInfoFromLocal(InfoType::TASK)) {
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
