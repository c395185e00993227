/*
 * Gives the activity pages their common start and helpers. open stores the id and the detail from
 * the arguments and then calls the page's own load. From there a page draws on the rest: questions
 * that close it on failure, the way to recharging and back, clocks for its label, and the farewell
 * once all is claimed. The clocks look up the activity by aid, so they work only after open.
 */
#include "game/activities/page.h"

#include "game/core/session.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/question.h"

namespace {
constexpr const char* kEndless = "活动时间:无期限";
}

void ActivityPage::open(const Args& given) {
  aid = given.el(1).as<int>();
  detail = given.el(2);
  // aid and detail are set before this and load, because load reads them.
  renewDaily(given, dayBegins);
  load();
}

void ActivityPage::need(Request request, OnReply show) {
  const auto turnOn = [this] {
    close();
    EventCenter::dispatchEvent(EventName::ACTIVITY_CLAIMED, aid);
  };
  ask(shown, request.failed(turnOn), std::move(show));
}

void ActivityPage::recharge() {
  // Without a callback of its own, a page loads again on the way back.
  recharge([this] { load(); });
}
void ActivityPage::recharge(Fn back) { openDialog("VIP", 0, "Charge", Fn(shown.guard(std::move(back)))); }

void ActivityPage::leave(const char* why) {
  tell(Tell::Toast, runs(why));
  close();
}

void ActivityPage::clock(const Widget& label) {
  const Activity activity{Uinfo::getActivityInfo(aid)};
  if (activity.isEndless()) return void(label.text(tr(kEndless)));
  if (activity.hasBegun()) return countdown(shown, label, {.end = activity.end(), .pattern = runs("活动结束时间倒计时：{1}"), .late = true});
  // Before the start it counts down to that, then calls itself and goes on with the end.
  countdown(shown, label, {.end = activity.start(), .pattern = runs("开启时间倒计时：{1}"), .late = true}, [this, label] { clock(label); });
}

void ActivityPage::timeLeft(const Widget& label, const char* pattern, TimeText style) {
  const Activity activity{Uinfo::getActivityInfo(aid)};
  if (activity.isEndless()) return void(label.text(tr(kEndless)));
  // An activity that isn't found leaves the label as it was.
  if (activity) countdown(shown, label, {.end = activity.end(), .style = style, .pattern = runs(pattern)});
}

void ActivityPage::refetchGains() { refetch(session(), {InfoType::ITEM, InfoType::BAG, InfoType::PLAYER, InfoType::RESOURCE, InfoType::HERO_STAR}); }

void ActivityPage::allClaimed() {
  leave("您已成功领取所有奖励！");
  refetch(session(), {InfoType::ACTIVITY});                // it may no longer be among them
  EventCenter::dispatchEvent(EventName::ACTIVITY_CLAIMED, aid);
}
