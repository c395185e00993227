#include "game/tasks/task_bar.h"

#include <fmt/chrono.h>

#include <iomanip>
#include <set>
#include <sstream>

#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/bars/main_btn_bar.h"
#include "game/bars/main_buttons.h"
#include "game/city/building_manager.h"
#include "game/city/plot_parts.h"
#include "game/city/resource_field.h"
#include "game/core/amount.h"
#include "game/core/marks.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/tasks/guide.h"
#include "game/tasks/routes.h"
#include "game/tasks/script.h"
#include "game/ui/effects.h"
#include "game/ui/guide_hand.h"
#include "game/ui/lists.h"
#include "game/ui/message_manager.h"

namespace {

using namespace EventName;

struct State {
  Scope& session;
  Widget ui{};
  int first = 0;                                           // the task that stands first
  std::set<int> followed{};                                // the hand has done its work there
  bool unfolded = false;
  std::set<int> guided{};                                  // whose script has run
  std::set<int> praised{};                                 // finished ones that have flashed
  std::string script{};                                    // the next one
  std::optional<int64_t> zone{};                           // of the server, in minutes; until it has told, what the login said
};
SessionState<State> my;

// ---- Tasks that are done by being somewhere. The server hears of it from the client

constexpr struct Visit {
  int task;
  const char* place;                                       // a main screen or a dialog
} kVisits[] = {{100040, "City"}, {100050, "MapModNext"}, {100060, "MapPve"}, {100090, "HeroModNext"}};

void reportVisits() {
  for (const auto& [task, place] : kVisits)
    if (UinfoInterface::hasTaskByType(task) && (GameUI::getCurUIName() == place || DialogManager.isShow(place)))
      ask(my->session, Request("finishSpecialTask", task).quiet().once());
}

// ---- What the bar shows

void fold(bool unfolded);

void tapped(const Task& task) {
  my->followed.insert({task.step(), my->first});           // two hands at once would point two ways
  fold(false);
  if (task.finished()) return openDialog("TaskShow", task.row);
  DialogManager.closeDialogByName("ModTask");
  leadTo(task);
}

void point(const Widget& cell) {                           // the hand, and a light that comes and goes
  constexpr double kBlink = 0.8;
  const Size size = cell.size();
  showGuideHand(cell, Hand::Down, false, Point{size.width * 0.63f, size.height * 1.3f});
  cell["img_finish"].show().node()->run(forever(sequence(fadeOut(kBlink), fadeIn(kBlink))));
}

void draw(const Widget& cell, const Task& task) {
  enum Finger { Never, AtOnce, Later };
  constexpr double kPause = 3;
  const std::string brief = task.text("desc_brief");
  const auto node = cell.node(), light = cell["img_finish"].node();
  node->stopActions();
  light->stopActions();
  removeGuideHand(cell);
  cell["img_finish"].show(task.finished()).fade(255);
  cell["img_type"].picture(taskIcon(task));
  cell["lbl_task_desc"].text(tr("{1}{2}〔task, progress〕", {task.text(), progressOf(task)}));
  cell["lbl_task_brief"].text(brief).show(!brief.empty());
  keepPlaying(cell["img_type"], "tishidianji13", task.finished());
  if (task.finished() && my->praised.insert(task.step()).second) playOnce(my->session, cell, "mc12");
  cell.onTap([task] { tapped(task); });
  if (task.finished() || my->followed.contains(task.step())) return;
  const auto finger = task.guide()["finger_type"].as<Finger>();
  if (finger == AtOnce) point(cell);
  if (finger == Later) node->run(sequence(wait(kPause), call([cell] { point(cell); })));
}

void redraw() {
  std::vector<Task> tasks = tasksInOrder();
  const size_t count = tasks.size();
  if (!my->unfolded && count > 1) tasks.resize(1);
  std::ranges::reverse(tasks);                             // the first one stands lowest
  fillList(my->ui["list_task"], "task_bar_item", tasks, [](const Widget& cell, const Task& task) { draw(cell, task); });
  my->ui["btn_task_switch"].show(count > 1).text(std::to_string(count));
  my->ui["img_arrow"].node()->setRotation(my->unfolded ? 180 : 0);
}

void fold(bool unfolded) {
  my->unfolded = unfolded;
  redraw();
}

// ---- What becomes of a new list

// Unless he fights. What he has just built, and who has joined him, is seen first.
void showFinished() {
  constexpr double kPause = 0.3;
  const std::vector<Task> tasks = tasksInOrder();
  if (VariantMark::blockAutoShow.flag() || DialogManager.isShow("TaskShow") || tasks.empty() || !tasks[0].finished()) return;
  if (MessageManager::isSpeaking() || MessageManager::isPresenting()) return my->session.after(kPause, showFinished);
  openDialog("TaskShow", tasks[0].row);
}

void openPlaces(const std::vector<int>& places) {          // that the script would have shown him
  if (places.empty()) return;
  BuildingManager::cleanHidePos();
  const auto show = [places](bool fields) {
    return [places, fields] {
      for (const int pos : places)
        if (BuildingManager::isResourceFiled(pos) == fields) BuildingManager::openBuildingPos(pos);
    };
  };
  ResourceField::refreshWithServer(show(true));
  City::refreshBuildingInfoOnly(my->session, show(false));
}

void finished(const Task& task, bool isNew) {
  constexpr Guide kMilestones[] = {Guide::Heroes, Guide::World, Guide::Campaign};
  if (std::ranges::count(kMilestones, static_cast<Guide>(task.step()))) {
    getterOf(InfoType::MISSION_STATE)->take(Json::array({1, 1}), task.step());
    MainBtnBar::updateOnLevel();
  }
  if (isNew) openPlaces(placesOpenedBy(task.guide()["onget"].text()));
  if (task.isMain()) showFinished();
}

// Where he sees it: with a task often comes a new level, and its reward. A fight isn't left for it either.
void guideOnceAlone() {
  constexpr double kPause = 0.5;
  my->session.after(kPause, [] {
    if (!DialogManager.order().empty() || MessageManager::isPresenting() || GameUI::getCurUIName() == "Battle") return guideOnceAlone();
    if (const std::string script = std::exchange(my->script, ""); !script.empty()) playGuide(script);
  });
}

void take() {
  const std::vector<Task> tasks = tasksInOrder();
  const int first = tasks.empty() ? 0 : tasks[0].step();
  const bool isNew = std::exchange(my->first, first) != first;
  redraw();
  if (first && tasks[0].finished()) {
    const bool missed = tasks[0].isMain() && !std::exchange(my->script, "").empty();       // too late for what he has done already
    finished(tasks[0], isNew || missed);
  }
  const auto next = std::ranges::find_if_not(tasks, &Task::finished);      // he may leave the reward of a branch for later
  if (next != tasks.end() && my->guided.insert(next->step()).second) {
    my->script = next->guide()["onget"].text();
    guideOnceAlone();
  }
  reportVisits();
  if (tasks.empty())
    EventCenter::dispatchEvent(TASK_NO_NEW);
  else
    EventCenter::dispatchEvent(tasks[0].finished() ? TASK_FINISH : TASK_NEW, Json::map({{"data", tasks[0].row}}));
  EventCenter::dispatchEvent(ON_TASK_UPDATED);
}

// ---- The clock of the server

// "2027-05-04 09:07:00" as the clock on the server's wall shows it, told at a moment: how far that clock is ahead of UTC, in minutes.
std::optional<int64_t> zoneOf(const std::string& wall, int64_t moment) {
  constexpr int64_t kStep = 15, kDay = 1440;
  std::tm parts{};
  std::istringstream text(wall);
  if (!(text >> std::get_time(&parts, "%Y-%m-%d %H:%M:%S"))) return {};
  const int64_t minutes = rounded(static_cast<double>(timegm(&parts) - moment) / 60 / kStep) * kStep;
  return std::abs(minutes) <= kDay ? std::optional(minutes) : std::nullopt;
}

void showClock() {
  constexpr int64_t kLast = 253402300799;                  // whatever a server takes for the time
  const int64_t zone = my->zone.value_or(Uinfo::getSvcTimeZone() * 60), apart = std::abs(zone);
  const int64_t now = std::clamp<int64_t>(getSvcTime() + zone * 60, 0, kLast);
  const std::string part = apart % 60 ? fmt::format(":{:02}", apart % 60) : "";
  my->ui["lbl_serverTime"].text(
      fmt::format("UTC{}{}{} {:%Y-%m-%d %H:%M:%S}", zone < 0 ? '-' : '+', apart / 60, part, fmt::gmtime(static_cast<std::time_t>(now))));
}
void setClock() {                                          // anew from time to time, whatever came of the last question
  const int64_t asked = deviceTime();
  ask(my->session, Request("getGameServerTimeAndZone").quiet().once(), [asked](const Reply& reply) {
    Uinfo::setSvcTime(reply.el(4).whole(), asked);
    my->zone = zoneOf(reply.el(2).text(), reply.el(4).whole());
  });
}

void create() {
  constexpr double kClock = 50;
  const Widget place = MainBtnBar::getTaskInfoBar();
  const NodePtr bar = layouts::make("task_bar");
  place.add(bar).show();
  my->ui = Widget(bar);
  my->ui["btn_task_switch"].onTap([] { fold(!my->unfolded); });
  redraw();
  showClock();
  setClock();

  Scope& session = my->session;
  session.every(1, showClock);
  session.every(kClock, setClock);
  session.on({LOADING_ENTRY_CITY, NOW_UPD_YOUR_TASK}, [](const Json&) { take(); });
  session.on(TASK_PUSH, [](const Json& push) {
    const Json tasks = decoded(push).el(1);
    if (!tasks) return;                                    // broken: he keeps those that he has
    getterOf(InfoType::TASK)->take(Json::array({1, tasks}), {});
    take();
  });
  session.on(PROCESS_ACTIVE, [](const Json&) {
    setClock();
    refetch(my->session, {InfoType::TASK}, [](bool ok) {
      if (ok) take();
    });
  });
  session.on(BATTLE_CLOSE, [](const Json&) {
    VariantMark::blockAutoShow.forget();
    const std::vector<Task> tasks = tasksInOrder();
    if (tasks.size() == 1 && tasks[0].isMain()) showFinished();
  });
  session.on({GAMEUI_SWITCH, DIALOG_SHOW}, [](const Json&) { my->session.after(0, reportVisits); });
}
const Loads entry{Loads::GUIDE, create};                   // after the main bar

}  // namespace

void TaskBar::clickTaskBar() {
  if (const std::vector<Task> tasks = tasksInOrder(); !tasks.empty()) tapped(tasks[0]);
}

std::string progressOf(const Task& task) { return task.counts() ? fmt::format("({}/{})", task.done(), task.goal()) : ""; }

const char* taskIcon(const Task& task) {
  constexpr const char *kScroll = "ui_hp/icon/icon_0210.png", *kArmour = "ui_hp/icon/icon_0211.png", *kOther = "ui_hp/icon/icon_0214.png";
  constexpr const char* kIcons[] = {kScroll, kArmour, kScroll, "ui_hp/icon/icon_0213.png", kOther, kOther, kOther, "ui_hp/icon/icon_0212.png",
                                    kOther,  kArmour};
  const int64_t group = task.guide()["gtype"].whole();
  return group >= 0 && group < std::ssize(kIcons) ? kIcons[group] : kOther;
}

void claim(Scope& scope, const Task& task, Fn then) {
  constexpr int kMainLine = 10000;
  const Request request = task.isMain() ? Request("getTaskReward", kMainLine, task.step()) : Request("getBranchTaskReward", task.step());
  ask(scope, Request(request).tell(Tell::Toast).store(gained(2)), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}
