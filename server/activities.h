#pragma once
#include "game/net/pushes.h"
#include "server/deeds.h"

namespace server {

// Whether something can be claimed or done in an activity of the local game, asked whenever a client fetches the list:
// const RedSpot signIn{150, [](const Player& player) { return ...; }};
struct RedSpot {
  using Calls = std::function<bool(const Player&)>;
  using Next = std::function<int64_t(const Player&)>;
  RedSpot(int64_t activity, Calls, Next = {});             // Next: when it will call by itself, 0 for never; clients are told then
};
Json withRedSpots(const Player&, const Json& activities);  // what has no rule stays as the world file says
int64_t nextRedSpot(const Player&, const Json& activities);   // when one of them will call by itself; 0: never

inline constexpr Event kActivitiesChanged = EventName::ACTIVITY;  // his list has to be asked for anew

// Who has had all that an activity gives no longer finds it in his list: const Finished entry{169, [](const Player& player) { return ...; }};
struct Finished {
  using HasAll = std::function<bool(const Player&)>;
  Finished(int64_t activity, HasAll);
};
Json unfinished(const Player&, const Json& activities);

// What server/world/calendar.json brings him. What comes when an activity ends, see endings.h.
struct Timetable {
  Json now = Json::array(), ahead = Json::array();         // ahead: what begins tomorrow
  int64_t next = 0;                                        // when that changes; 0: never
};
Timetable timetableOf(const Player&);
Json activityOf(const Player&, int64_t activity);          // its record, while it runs
bool isOver(const Player&, std::string_view command);      // it belongs to an activity of the calendar that doesn't run: "doAct160"
int64_t doneIn(const Player&, int64_t activity, int deed, int64_t of = -1);   // since it has begun; -1: whatever it was of
template <int64_t activity> int64_t chargedIn(const Player& player) { return doneIn(player, activity, Deed::Charged); }   // gold
void followCalendar(Player&);                              // from now on, without being asked again

// Who has more to tell his client when it turns: const CalendarTurns buffs{[](const Player& player) { player.push(32); }};
struct CalendarTurns {
  using Tell = std::function<void(const Player&)>;
  CalendarTurns(Tell);
};
void runAllActivities(bool on);                            // at once, whatever their time

}  // namespace server
