#pragma once
#include <functional>
#include <vector>

#include "engine/json.h"
#include "game/core/scope.h"
#include "game/player/activity_record.h"

namespace Uinfo {
Json getActivityInfo(int aid);                             // open or announced, else nothing
bool checkActIsOpen(int aid);                              // not only announced
bool isActivityOn(int aid);                                // between its start and its end
void checkActOpen(Scope&, int aid, std::function<void(const Json& activity)> then = {});   // brings that one up to date; nothing when it is over
}  // namespace Uinfo
std::vector<Activity> allActivities();                     // those that run, then the announced ones, each as their list shows them
void setActivityValue(int aid, const Json& value);         // as a push tells it
void setRedSpot(int aid, bool on);                         // whether something is left to do there; list and entries follow
