#pragma once
#include "server/player.h"

namespace server {

// Whether something can be claimed or done in an activity of the local game, asked whenever a client fetches the list:
// const RedSpot signIn{150, [](const Player& player) { return ...; }};
struct RedSpot {
  using Calls = std::function<bool(const Player&)>;
  RedSpot(int64_t activity, Calls);
};
Json withRedSpots(const Player&, const Json& activities);  // what has no rule stays as the world file says

// What his world brings by the clock: activities with a time of their own, and bonuses by the day of the week.
struct Timetable {
  Json now = Json::array(), ahead = Json::array();
  int64_t next = 0;                                        // when that changes; 0: never
};
Timetable timetableOf(const Player&);
Json activityOf(const Player&, int64_t activity);          // its record, while it runs
void runAllActivities(bool on);                            // at once, whatever their time

}  // namespace server
