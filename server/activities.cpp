#include "server/activities.h"

#include <map>

namespace {
std::map<int64_t, RedSpot::Calls>& rules() {
  static std::map<int64_t, RedSpot::Calls> all;            // they enter themselves before main() starts
  return all;
}
}   // namespace

RedSpot::RedSpot(int64_t activity, Calls isCalling) { rules()[activity] = std::move(isCalling); }

Json withRedSpots(const Player& player, const Json& activities) {
  Json all = Json::array();
  for (Json activity : activities) {
    const auto rule = rules().find(activity["aid"].whole());
    if (rule != rules().end()) activity.set("redspot", rule->second(player) ? 1 : 0);
    all.add(activity);
  }
  return all;
}
