// The player's tasks: all of them in a list, and one of them alone, which comes up by itself when the main task is done.
#include "engine/control.h"
#include "game/bars/main_btn_bar.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/tasks/routes.h"
#include "game/tasks/task_bar.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr Color kInk{75, 52, 35}, kPale{130, 105, 80}, kDone{58, 107, 66}, kLacking{141, 29, 29}, kMainTag{154, 106, 20}, kBranchTag{58, 107, 66},
    kLight{255, 244, 214};

// The bars part the text into runs, and each takes the colour at its place in the list. At 3 of 10
// it gives （3/10） with only the 3 in green. A task that counts nothing gives no runs, so callers
// can add the result without asking.
Runs progressRuns(const Task& task, float size) {          // on paper; how far he is stands out until it is done
  if (!task.counts()) return {};
  return runs("（|{1}|/{2}）", {kInk, task.finished() ? kInk : kDone, kInk}, {task.done(), task.goal()}, size);
}

// Both dialogs use it, so both layouts must have these four parts. Of btn_get and btn_go exactly
// one shows.
void drawButtons(const Widget& ui, const Task& task) {
  ui["img_type"].picture(taskIcon(task));
  ui["img_finish"].show(task.finished());
  ui["btn_get"].show(task.finished());
  ui["btn_go"].show(!task.finished());
}

// What still keeps him from a level of a building.
Runs lockOf(const Task& task, float size) {
  constexpr int kRaise = 1;
  const std::vector<int64_t> need = task.need();
  // The size is tested before need[0] and need[1] are read below.
  if (task.type() != kRaise || need.size() < 2) return {};
  const Json plan = ConfigData::getBuildingInfo(static_cast<int>(need[0]), static_cast<int>(need[1]));
  const int64_t lord = plan["need_user_lv"].whole(), palace = plan["need_main_lv"].whole();
  const bool lacksLord = Uinfo::getPlayerLv() < lord, lacksPalace = Uinfo::getBuildingLvByType(BuildingType::PALACE) < palace;
  if (!lacksLord && !lacksPalace) return {};
  if (lacksLord && lacksPalace)
    return runs("\n提示: |主公Lv.{1}|且|官府Lv.{2}|可建造", {kMainTag, kLacking, kInk, kLacking, kInk}, {lord, palace}, size);
  // Both numbers go along in either case, so that {1} remains the lord and {2} the palace. With a
  // lord of 8 where 10 is needed, and a palace that suffices, it names 主公Lv.10 alone.
  return runs(lacksLord ? "\n提示: |主公Lv.{1}|可建造" : "\n提示: |官府Lv.{2}|可建造", {kMainTag, kLacking, kInk}, {lord, palace}, size);
}

class ModTask : public Dialog {
 private:
  void open(const Args& given) override {                  // true: from the top; a second true: to the branches, and their ways are marked
    // Both flags must stand before refresh(), which uses them: fresh lets the fade run, and
    // marksBranches is read in draw().
    fresh = true;
    marksBranches = given.el(2).flag();
    refreshOn({EventName::ON_TASK_UPDATED});
    refresh();
    constexpr double kScroll = 1;
    const int count = static_cast<int>(tasksInOrder().size());
    if (marksBranches) return scrollTo(ui["list_task"], count, count, kScroll);
    if (given.el(1).flag()) scrollTo(ui["list_task"], 1, count);
  }

  void refresh() override {
    fillList(ui["list_task"], "taskbar_item2", tasksInOrder(), [this](const Widget& cell, const Task& task) { draw(cell, task); });
    // The flag is cleared as it is read, so an update while the window is open redraws the list
    // without fading it in again.
    if (std::exchange(fresh, false)) Actions::listFadeInItem(ui["list_task"]);
  }

  void draw(const Widget& cell, const Task& task) {
    constexpr float kTitle = 28, kSmall = 21, kTag = 22;
    drawButtons(cell, task);
    cell["img_kind"].picture(task.isMain() ? "look/tag-red.png" : "look/tag-green.png");
    write(cell["pnl_desc"], {RTE(tr(task.isMain() ? "主线任务" : "支线任务"), kTag, kLight)}, kCentred);
    const Runs details{RTE(tr("\n详情：{1}", {quoted(task.text("desc_detail"))}), kSmall, kPale)};
    // The details and the lock begin with their own line break, so an empty lock leaves no blank
    // line behind.
    write(cell["pnl_target"], Runs{RTE(task.text(), kTitle, kInk)} + progressRuns(task, kTitle) + details + lockOf(task, kSmall));
    fillItems(cell["pnl_reward"], getRewardTable(task.guide()["reward"]), {.cell = "reward_item"});
    highlight(cell["btn_go"], ButtonEffect::RECT6, marksBranches && !task.isMain());
    // The handlers copy the task, so a tap does not depend on the list it came from. The cells are
    // drawn again only once the claim calls back.
    cell["btn_get"].onTap([this, task] { claim(shown, task, [this] { refresh(); }); });
    cell["btn_go"].onTap([this, task] {
      close();
      leadTo(task);
    });
  }

  bool fresh = false, marksBranches = false;
};
const DialogEntry<ModTask> list{"ModTask", {.layout = "Taskbar", .title = "任务", .help = HelpID::TASK, .full = true, .sample = {true}}};

// The handlers are set once and read the member task at the tap, so they act on what the last
// open() gave.
class TaskShow : public Dialog {
 public:
  TaskShow() {
    ui["btn_get"].onTap([this] {
      // The window closes without waiting for an answer, so the claim hangs on the session and not
      // on shown.
      claim(session(), task);
      close();
    });
    ui["btn_go"].onTap([this] {
      close();
      leadTo(task);
    });
  }
  bool escape() override {                                 // there is no other way out
    // It goes through the button, so key and finger do the same. While the task is unfinished,
    // nothing happens here.
    if (task.finished()) ui["btn_get"].as<Control>()->tap();
    return true;
  }

 private:
  void open(const Args& given) override {
    task = {given.el(1)};
    refresh();
  }
  void refresh() override {
    constexpr float kSize = 26;
    drawButtons(ui, task);
    const Run tag = RTE(tr(task.isMain() ? "[主线] " : "[支线] "), kSize, task.isMain() ? kMainTag : kBranchTag);
    write(ui["pnl_desc"], Runs{tag, RTE(task.text(), kSize, kInk)} + progressRuns(task, kSize), kCentredLines);
    fillItems(ui["list_reward"], getRewardTable(task.guide()["reward"]), {.cell = "reward_item"});
  }
  Task task;
};
// The sample serves as the arguments when oneKeyTest() in memory_panel.cpp opens a dialog, so it
// has to fit what open() reads: here one task row.
const DialogEntry<TaskShow> detail{
    "TaskShow",
    {.layout = "Task_show", .presents = true, .sample = {Json::parse(R"({"step": 153, "finished": 1, "doValue": 150, "needValue": "2|150"})")}}};

}  // namespace
