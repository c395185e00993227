/*
 * Holds the list of activities and answers from it whether one is open, running or marked with a
 * red spot. A full fetch replaces the list in display order, checkActOpen() renews a single entry,
 * and a push can light a red spot. Changes go into the kept list by aid, so the readers here see
 * them at their next call.
 */
#include "game/player/activity.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/kept.h"

std::vector<Activity> allActivities() {
  std::vector<Activity> all;
  for (const Json& row : kept(InfoType::ACTIVITY))
    if (const Activity activity{row}) all.push_back(activity);
  return all;
}

void setActivityValue(int aid, const Json& value) {
  Json row = Uinfo::getActivityInfo(aid);
  if (!row || !value) return;
  row.set("avalue", value);
  rows::put(changing(InfoType::ACTIVITY), "aid", row);
}

// The whole list is rebuilt but written back only when the flag really differs. A redspot of 3
// already counts as on and stays 3.
void setRedSpot(int aid, bool on) {
  Json all = Json::array();
  bool changes = false;
  for (const Activity& activity : allActivities()) {
    Json row = activity.row;
    if (activity.id() == aid && activity.calls() != on) {
      row.set("redspot", on ? 1 : 0);
      changes = true;
    }
    all.add(row);
  }
  if (changes) changing(InfoType::ACTIVITY) = all;
}

Json Uinfo::getActivityInfo(int aid) { return rows::find(kept(InfoType::ACTIVITY), "aid", aid); }

// An announced activity counts as open only after its start: with a start of 100, from 101 on. For
// others the times aren't looked at; isActivityOn() does that, with both ends included.
bool Uinfo::checkActIsOpen(int aid) {
  const Json activity = getActivityInfo(aid);
  return activity && (activity["isPre"].whole() != 1 || Activity{activity}.start() < getSvcTime());
}

bool Uinfo::isActivityOn(int aid) {
  const Json activity = getActivityInfo(aid);
  return activity && Activity{activity}.start() <= getSvcTime() && getSvcTime() <= Activity{activity}.end();
}

void Uinfo::checkActOpen(Scope& scope, int aid, std::function<void(const Json& activity)> then) {
  const auto keep = [aid](const Reply& reply) {
    if (const Json activity = reply.el(2); activity.size())
      rows::put(changing(InfoType::ACTIVITY), "aid", activity);
    else if (checkActIsOpen(aid))                          // one that is only announced stays so
      rows::remove(changing(InfoType::ACTIVITY), "aid", aid);
  };
  // The callback gets the activity as the reply has it, which is empty when the server no longer
  // offers it.
  ask(scope, Request("checkActOpen", aid).wait(Wait::Box).store(keep), [then = std::move(then)](const Reply& reply) {
    if (then) then(reply.el(2));
  });
}

namespace {

// In the order of their list: by weight, then what began first.
Json inOrder(const Json& activities) {
  Json all = Json::array();
  for (Json activity : activities) {
    activity.set("weight", ConfigData::find("act_weight", Activity{activity}.id())["weight"].whole());
    all.add(activity);
  }
  // Weights 5, 9 and 5 with starts 200, 300 and 100 give the 9 first, then the 5 from 100, then
  // the 5 from 200. The aid settles what is still equal.
  rows::sort(all, {{"weight", Down}, {"startts", Up}, {"aid", Up}});
  return all;
}

void setActivities(const Reply& reply, const Json&) {
  Json all = inOrder(reply.el(2));
  // Sorted apart from the running ones, so even a heavy announced activity comes after them. The
  // mark isPre is set here, and checkActIsOpen() relies on it.
  for (Json announced : inOrder(reply.el(3))) {
    announced.set("isPre", 1);
    all.add(announced);
  }
  changing(InfoType::ACTIVITY) = all;
}
const Getters entry{
    {.type = InfoType::ACTIVITY, .question = asks("getAllActivity"), .store = setActivities, .after = {EventName::ACTIVITY, EventName::ACT139_PUSH}}};

const Loads listening{Loads::START, [] { session().on(EventName::REDSPOT_UPDATE, [](const Json& aid) { setRedSpot(aid.as<int>(), true); }); }};

}  // namespace
