/*
 * Runs a page of reward steps that a Goals table describes. load starts the clock and begin
 * empties the ladder; fetch then asks for the info, which refresh turns into tiers. A tap on a
 * step claims it if it was drawn as ready, and otherwise leads to recharging. After a claim,
 * goals.after, where given, builds the next info without another question. hasClaimed links
 * claimed with closed, which refetches the activities only if something was claimed and nothing
 * claimable is left.
 */
#include "game/activities/goals.h"

#include "game/core/session.h"
#include "game/items/remedy.h"
#include "game/player/refetch.h"

void GoalPage::load() {
  clock(ui["lbl_time"]);
  begin();
}
void GoalPage::begin() {
  hasClaimed = false;
  ladder.show({});
  fetch();
}
void GoalPage::fetch() {
  ask(shown, Request(goals.question ? goals.question : fmt::format("getAct{}Info", aid)).tell(Tell::Toast), [this](const Reply& reply) {
    // Only a field 2 that is there but empty ends the page; an absent one goes on to refresh.
    if (reply.el(2) && reply.el(2).size() == 0) return allClaimed();
    info = reply;
    refresh();
    setRedSpot(aid, calls());
  });
}
void GoalPage::closed() {                                  // the list learns what is still to be done
  if (hasClaimed && !calls()) refetch(session(), {InfoType::ACTIVITY});
}

void GoalPage::draw(const Widget& cell, const Tier& step) {
  drawTier(cell, step, goals.aim(step), goals.look);
  cell["btn_get"].onTap([this, id = step.id, isReady = step.claim == Claim::Ready] {
    if (isReady)
      claim(id);
    else
      openCharge();
  });
}

Request GoalPage::claiming(int step) const { return Request(fmt::format("getAct{}Reward", aid), step).tell(goals.refusal).store(gained(2)); }
void GoalPage::claim(int step) {
  const auto now = [this, step](const Reply& reply) {
    info = goals.after(info, reply, step);
    return goals.read(info);
  };
  // The reader also replaces info, which claimed then checks.
  ladder.claim(step, claiming(step), goals.after ? std::function<Tiers(const Reply&)>(now) : nullptr, [this] { claimed(); });
}
void GoalPage::claimed() {
  constexpr double kScroll = 0.5;
  hasClaimed = true;
  if (!info.el(2)) return fetch();                         // an info that never came doesn't say that he has had all
  setRedSpot(aid, calls());
  if (ladder.tiers().empty()) shown.after(kScroll, [this] { allClaimed(); });
}

Runs progress(const char* text, const Tier& step, std::initializer_list<Json> values) {
  namespace Ink = LightWindowTxtColor;
  return runs(text, {Ink::CUSTOM, step.claim == Claim::Open ? Ink::RED : Ink::GREEN, Ink::CUSTOM}, values);
}
Runs progress(const char* text, const Tier& step) { return progress(text, step, {step.need, step.have, step.need}); }
