#include "server/activities.h"

#include <map>

#include "engine/time.h"
#include "game/core/rows.h"
#include "server/today.h"

namespace server {
namespace {

bool runsAll = false;

void enter(Timetable& table, Json activity, int64_t now) {
  const int64_t today = Time::midnight(now);
  const bool isEndless = activity["noend"].flag();
  if (runsAll && activity["startts"].whole() > now) activity.set("startts", today);
  if (runsAll && activity["endts"].whole() <= now) activity.set("endts", dayAfter(today));
  const int64_t start = activity["startts"].whole(), end = activity["endts"].whole();
  if (!isEndless && end <= now) return;
  (start > now ? table.ahead : table.now).add(activity);
  const int64_t change = start > now ? start : isEndless ? 0 : end;
  if (change && (!table.next || change < table.next)) table.next = change;
}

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

Timetable timetableOf(const Player& player) {
  constexpr int kWeek = 7;
  Timetable table;
  const int64_t now = player.now(), today = Time::midnight(now);
  const Json reply = player.world["getAllActivity"], bonuses = player.world["bonusesOfTheWeek"];
  for (const Json& list : {reply.el(2), reply.el(3)})
    for (const Json& activity : list) enter(table, activity, now);
  for (int64_t day = today, ahead = 0; ahead < (runsAll ? kWeek : 2); ++ahead, day = dayAfter(day))      // tomorrow's are announced
    for (const Json& aid : bonuses.el(Time::calendar(day).weekday + 1))
      enter(table, Json::map({{"aid", aid}, {"startts", day}, {"endts", dayAfter(day)}, {"avalue", ""}}), now);
  return table;
}

Json activityOf(const Player& player, int64_t activity) { return rows::find(timetableOf(player).now, "aid", activity); }

void runAllActivities(bool on) { runsAll = on; }

}  // namespace server
