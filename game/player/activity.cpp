#include "game/player/activity.h"

#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"

bool Activity::hasBegun() const { return start() <= getSvcTime(); }

std::vector<Activity> allActivities() {
  std::vector<Activity> all;
  for (const Json& row : kept(InfoType::ACTIVITY))
    if (const Activity activity{row}) all.push_back(activity);
  return all;
}

void setRedSpot(int aid, bool on) {
  Json all = Json::array();
  bool changes = false;
  for (const Activity& activity : allActivities()) {
    Json row = activity.row;
    if (activity.id() == aid && activity.calls() != on) row.set("redspot", on ? 1 : 0), changes = true;
    all.add(row);
  }
  if (changes) changing(InfoType::ACTIVITY) = all;
}

namespace {
const Loads listening{Loads::START, [] { session().on(EventName::REDSPOT_UPDATE, [](const Json& aid) { setRedSpot(aid.as<int>(), true); }); }};
}   // namespace
