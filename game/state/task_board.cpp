// What the state asks of everybody: the tasks of the day, and the steps of the season on one bar.
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/core/server_time.h"
#include "game/items/info_tip.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/switches.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/ui/chat_text.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

// The layout has this many rows and marks; tasks beyond them aren't drawn.
constexpr int kRows = 3, kSteps = 5;
constexpr int kLucky = 11026;                              // comes with some luck, once the capital is open

// Filters a copy for display only, so what a claim brings doesn't depend on it. Season points of
// tasks that aren't daily show only while the season is in battle.
Items shownOf(const StateTask& task) {
  Items all = task.reward;
  std::erase_if(all, [&](const Item& item) {
    return (item.id == kLucky && !Uinfo::FUNCTION_ENABLE().CAPITAL_OPEN) ||
           (item.id == SEASON_POINTS && !task.isDaily() && !currentSeason().inBattle);
  });
  return all;
}

void sayLuck(const Widget& cell, const Item& item) {
  if (item.id == kLucky) cell["count"].text(tr("概率获得"));
}

// The marks stand at equal distances, whatever lies between their targets.
double filled(int64_t progress, const std::vector<StateTask>& steps) {
  // Each step fills a fifth of the bar. With targets 10, 30 and 60, a progress of 20 has passed
  // one mark and half of the way to the next: (1 + 10 / 20) / 5 gives 30 percent. For a count of
  // zero or more the divisor can't be zero, since progress has reached the target before and is
  // still below the next.
  int64_t before = 0;
  for (size_t passed = 0; passed < steps.size(); before = steps[passed++].need)
    if (const int64_t next = steps[passed].need; progress < next)
      return 100.0 * (static_cast<double>(passed) + static_cast<double>(progress - before) / static_cast<double>(next - before)) / kSteps;
  return 100;
}

class StateTaskScreen : public Dialog {
 private:
  void open(const Args&) override {
    // The second event also comes with every turn of the main screen's timer, so the screen is
    // redrawn while it is open and must take its state from StateInfo each time.
    refreshOn({EventName::REFRESH_STATE_TASK_VIEW, EventName::ON_STATE_TASK_UPDATED});
    refresh();
  }

  void refresh() override {
    // Mind the names: today holds the tasks for which isDaily() is false, and season holds the
    // daily ones, which become the steps of the bar.
    const std::vector<StateTask> today = StateInfo::getStateBaseTaskInfo(), season = StateInfo::getStateDailyTaskInfo();
    ui["PnlTaskBase"].show(!today.empty());
    ui["ImgTaskSeason"].show(!season.empty());
    for (int number = 1; number <= kRows; ++number) {
      const Widget row = ui[fmt::format("PnlRewardItem{}", number)];
      row.show(number <= std::ssize(today));
      if (number <= std::ssize(today)) drawTask(row, today[static_cast<size_t>(number) - 1]);
    }
    for (int number = 1; number <= std::min<int>(kSteps, std::ssize(season)); ++number) drawStep(number, season[static_cast<size_t>(number) - 1]);
    ui["ProgressBar"].percent(filled(StateInfo::getDailyProgress(), season));
    ui["TxtNum"].text(numberFormat(StateInfo::getDailyProgress()));
    const int64_t left = std::max<int64_t>(0, StateInfo::getBaseTaskLeftTime());
    ui["TxtTitleTime"].text(timeText(0, TimeText::HourClock));
    // Zero is written first and stays if no time is left. Otherwise the end of the countdown asks
    // for new tasks, and their arrival raises REFRESH_STATE_TASK_VIEW, which draws all this again.
    if (left > 0) countdown(shown, ui["TxtTitleTime"], {.end = getSvcTime() + left, .style = TimeText::HourClock}, StateInfo::requestTaskInfo);
  }

  // Takes the task by value because its reward is replaced with the filtered one before drawing.
  void drawTask(const Widget& row, StateTask task) {
    namespace Ink = LightWindowTxtColor;
    task.reward = shownOf(task);
    drawTier(row, task, task.line({Ink::CUSTOM, task.claim == Claim::Open ? Ink::RED : Ink::GREEN, Ink::CUSTOM}),
             {.open = "前往", .leads = "to-blue"});
    // Follows drawTier, so that the words about luck replace the count in the cell. Cells count
    // from 1 in the order of the filtered items.
    for (int place = 1; const Item& item : task.reward) sayLuck(cellAt(row["pnl_reward"], place++), item);
    row["btn_get"].onTap([this, id = task.id, isReady = task.claim == Claim::Ready] {
      if (isReady)
        claim(id);
      else
        leave();
    });
  }

  void drawStep(int number, const StateTask& task) {
    const Widget step = ui[fmt::format("PnlRes{}", number)];
    const Items reward = shownOf(task);
    const bool isReady = task.claim == Claim::Ready;
    // Written before the early return, so a mark keeps its target number even when none of its
    // rewards may be shown.
    ui[fmt::format("ImgTargetBack{}", number)]["TxtTargetNum"].text(numberFormat(task.need));
    step.show(!reward.empty());
    if (reward.empty()) return;
    // Only the first reward fits a step. Its own tip is off because a tap on the step either
    // claims or shows the tip.
    drawItem(step["item"], reward.front(), {.tip = false});
    sayLuck(step["item"], reward.front());
    step["icon"].grey(task.claim == Claim::Open);
    step["ImgMask"].show(task.claim == Claim::Taken);
    highlight(step["img_BG"], ButtonEffect::RECT2, isReady);
    // Copies the id and the item, since the task belongs to a list that is gone when refresh
    // returns.
    step.onTap([this, step, isReady, id = task.id, item = reward.front()] {
      if (isReady)
        claim(id);
      else
        InfoTip::showCommonItem(item, step);
    });
  }

  // A success redraws from the progress that requestClaimTask has marked. After a failure the
  // local state may be out of date, so the server is asked, and its reply redraws the screen by
  // the event.
  void claim(int task) {
    StateInfo::requestClaimTask(shown, task, [this](bool ok) {
      if (ok)
        refresh();
      else
        StateInfo::requestTaskInfo();
    });
  }
  static void leave() {                                    // most of it is done on the map
    const Spot home = Spot::of(Uinfo::getCastleId());
    placeLinks().visit(home.x, home.y, false);
  }
};
const DialogEntry<StateTaskScreen> entry{"StateTask", {.layout = "StateTask", .title = "国家任务", .help = HelpID::STATE_TASK}};

}  // namespace
