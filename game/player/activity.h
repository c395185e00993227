#pragma once
#include <functional>
#include <vector>

#include "engine/json.h"
#include "game/core/scope.h"

// Something that the calendar brings for a while, as the server sends it.
struct Activity {
  Json row{};

  explicit operator bool() const { return id() > 0; }
  int id() const { return row["aid"].as<int>(); }
  int64_t start() const { return row["startts"].whole(); }
  int64_t end() const { return row["endts"].whole(); }
  Json value() const { return row["avalue"]; }             // which edition it is, or what else its page needs
  bool isEndless() const { return row["noend"].whole() == 1; }
  bool calls() const { return row["redspot"].whole() > 0; }   // something can be claimed or done there
  bool hasBegun() const;
};
namespace Uinfo {
Json getActivityInfo(int aid);                             // open or announced, else nothing
bool checkActIsOpen(int aid);                              // not only announced
bool isActivityOn(int aid);                                // between its start and its end
void checkActOpen(Scope&, int aid, std::function<void(const Json& activity)> then = {});   // brings that one up to date; nothing when it is over
}  // namespace Uinfo
std::vector<Activity> allActivities();                     // those that run, then the announced ones, each as their list shows them
void setActivityValue(int aid, const Json& value);         // as a push tells it
void setRedSpot(int aid, bool on);                         // whether something is left to do there; list and entries follow
