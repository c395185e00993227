// All activities: their names on the left, the page of the chosen one beside them.
#include "engine/host/window.h"
#include "game/activities/calendar.h"
#include "game/activities/page.h"
#include "game/activities/page_list.h"
#include "game/items/remedy.h"
#include "game/net/pushes.h"
#include "game/player/activity.h"
#include "game/player/getters.h"
#include "game/player/player_events.h"
#include "game/ui/hold.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

class ActivityList : public PageList {
  // The activity to begin with, what its page is told, which set of them, and what follows once they have been fetched.
  void open(const Args& given) override {
    set = given.el(3).text() == "anniversary2" ? ActivitySet::Anniversary : ActivitySet::Normal;
    holdPages();
    chosen = called = 0;
    finished.clear();
    refresh();
    scrollTo(ui["list_act"], 1, 1);
    shown.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::ACTIVITY.name) follow();
    });
    shown.on(EventName::REDSPOT_UPDATE, [this](const Json& aid) { lookAt(aid.as<int>()); });
    shown.on(EventName::ACTIVITY_CLAIMED, [this](const Json& aid) { turnOn(aid.as<int>()); });
    ask(shown, openly(InfoType::ACTIVITY).ended([this, aid = given.el(1).as<int>(), detail = given.el(2), then = given.call(4)](bool) {
      if (chosen == 0) begin(aid, detail);                 // he may have chosen another one by now
      then({});
    }));
  }

  void refresh() override {
    fillList(ui["list_act"], "activity_item", activitiesOf(set), [this](const Widget& cell, const Activity& activity) { draw(cell, activity); });
  }
  void draw(const Widget& cell, const Activity& activity) {
    constexpr Color kAhead{125, 125, 125};
    const bool isAhead = !activity.hasBegun();
    drawName(cell, titleOf(activity), activity.id() == chosen, calls(activity));
    cell["img_lock"].show(isAhead);
    if (isAhead) cell["lbl_name"].color(kAhead);
    cell.onTap([this, activity] {
      if (activity.id() != chosen && hasBegun(activity, TimeText::RoughWords)) choose(activity);
    });
  }

  void begin(int aid, const Json& detail) {
    const std::vector<Activity> all = activitiesOf(set);
    const auto row = aid ? std::ranges::find(all, aid, &Activity::id) : all.begin();
    if (row == all.end()) return;
    choose(*row, detail);
    if (aid) scrollTo(ui["list_act"], static_cast<int>(row - all.begin()) + 1, static_cast<int>(all.size()), 0.5);
  }
  void choose(const Activity& activity, const Json& detail = {}) {
    ActivityManager.closeAllDialog();
    called = 0;
    chosen = activity.id();
    setOccasion(shown, fmt::format("活动-{}-{}", chosen, titleOf(activity)));
    markSeen(activity);
    refresh();
    openDialog(pageOf(chosen), chosen, detail);
  }
  void follow() {                                          // the open page stays as long as its activity
    refresh();
    whenReleased(shown, [this] {
      if (chosen && !Uinfo::getActivityInfo(chosen)) begin(0, {});
    });
  }

  void lookAt(int aid) {                                   // the server calls him there
    ask(shown, openly(InfoType::ACTIVITY), [this, aid](const Reply&) {
      called = aid;
      whenReleased(shown, [this] { answerCall(); });
    });
  }
  void answerCall() {                                      // no page turns under the mouse, and no tap meant for the one before hits the next
    const std::optional<Point>& mouse = hostEvents().mouse;
    if (called == 0 || called == chosen) return;
    if (mouse && ui["pnl_act_frame"].node()->covers(*mouse)) return shown.after(1, [this] { answerCall(); });
    const int before = chosen;
    begin(called, {});
    if (chosen != before) shown.after(1, [hold = holdTouches()] {});
  }

  void turnOn(int done) {                                  // to the first that may still give something
    finished.push_back(done);
    for (const Activity& activity : activitiesOf(set))
      if (activity.hasBegun() && std::ranges::count(finished, activity.id()) == 0) return choose(activity);
    chosen = 0;                                            // so that a tap opens it again
    refresh();
  }

  ActivitySet set{};
  int chosen = 0, called = 0;                              // called: where the server wants him to look
  std::vector<int> finished;                               // since it was opened
};
const DialogEntry<ActivityList> entry{"ActivityList", {.layout = "activity_list", .title = "活动列表", .full = true}};

}  // namespace
