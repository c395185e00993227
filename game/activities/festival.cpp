// The festival in spring: a plaque for each of its activities, and the page of the chosen one beside them.
#include "game/activities/calendar.h"
#include "game/activities/page.h"
#include "game/activities/page_list.h"
#include "game/core/server_time.h"
#include "game/player/activity.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/hold.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

class Festival : public PageHolder {
  void open(const Args&) override {
    holdPages();
    // Nothing is chosen until follow() runs after the refetch; the plaques are drawn already.
    chosen = 0;
    refresh();
    shown.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      // follow() may replace or close pages, so it is put off until whenReleased() lets it run.
      if (kind.text() == InfoType::ACTIVITY.name) whenReleased(shown, [this] { follow(); });
    });
    shown.on(EventName::ACTIVITY_CLAIMED, [this](const Json& aid) { leave(aid.as<int>()); });
    refetch(shown, {InfoType::ACTIVITY}, [this](bool) { follow(); });
  }

  static std::vector<Activity> plaques() {
    std::vector<Activity> all = activitiesOf(ActivitySet::Festival);
    // The order matters beyond the looks: first() takes the lowest id that has begun.
    std::ranges::sort(all, {}, &Activity::id);
    return all;
  }
  static int first() {                                     // that has begun; 0: none has
    const std::vector<Activity> all = plaques();
    const auto begun = std::ranges::find_if(all, &Activity::hasBegun);
    return begun == all.end() ? 0 : begun->id();
  }
  void follow() {                                          // the open page stays as long as its activity
    if (plaques().empty()) {
      tell(Tell::Toast, runs("活动已结束"));
      return close();
    }
    // Only a chosen activity that is gone is replaced; if none has begun, the plaques alone are
    // redrawn.
    if (!Uinfo::getActivityInfo(chosen) && first()) return choose(first());
    refresh();
  }
  void leave(int aid) {                                    // its page has closed by itself
    // With 601 and 602 begun, leaving 602 opens 601. Leaving 601 while it is still listed opens
    // nothing, as it would only bring back the page that has just closed.
    if (first() && first() != aid) return choose(first());
    chosen = 0;
    refresh();
  }
  void choose(int aid) {
    // The old page must go first: closing afterwards would take the new one with it.
    ActivityManager.closeAllDialog();
    chosen = aid;
    refresh();
    openDialog(pageOf(aid), aid);
  }

  void refresh() override {
    fillList(ui["pnl_tab"], "spring_festival_item", plaques(), [this](const Widget& cell, const Activity& activity) { draw(cell, activity); });
  }
  void draw(const Widget& cell, const Activity& activity) {
    constexpr int kPlaques[] = {601, 602, 604, 605, 606, 607};              // in the order of their pictures
    const int aid = activity.id();
    // Counts from 1: 604 is the third and gets a picture ending in _03. The place in kPlaques is
    // thus the number in the file name, so the ids can't be reordered freely.
    const auto picture = std::ranges::find(kPlaques, aid) - std::begin(kPlaques) + 1;
    const bool isOpen = activity.hasBegun();
    cell["btn_select"].picture(fmt::format("ui_zh/img_activity600_{}_0{}.png", aid == chosen ? "select" : "unselect", picture));
    cell["btn_select"].enable(isOpen).grey(!isOpen).onTap([this, aid] {
      if (aid != chosen) choose(aid);
    });
    cell["img_redPoint"].show(activity.calls());
    cell["img_lock"].show(!isOpen);
    cell["lbl_pre_time"].text("").show(!isOpen);
    // At its end the redraw unlocks the plaque, as hasBegun() is asked anew.
    if (!isOpen) countdown(shown, cell["lbl_pre_time"], {.end = activity.start()}, [this] { refresh(); });
  }

  int chosen = 0;
};
const DialogEntry<Festival> entry{"SpringFestivalList", {.layout = "SpringFestivalList", .title = "春节活动"}};

}  // namespace
