/*
 * Turns the rows of a player's calendar into activities that run now or begin tomorrow, counted in
 * days from his first one. timesOf picks the run of a row that matters on a given day, and the
 * list, the single record and the check of commands all build on it. Red points and ends enter
 * themselves in tables by the activity's number, listeners in a list. followCalendar sets a timer
 * for the next midnight that may change something, and that timer calls it again.
 */
#include "server/activities.h"

#include <charconv>
#include <map>
#include <optional>

#include "engine/time.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/deeds.h"
#include "server/endings.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kDay = 86400;
constexpr const char *kCalendar = "calendar", *kAtFirst = "runningAtFirst";
bool runsAll = false;

// Days of a player: 0 is his first.
int64_t today(const Player& player) { return dayOf(player, player.world["firstDay"].whole()) - 1; }
// Adding whole days of 86400 seconds can miss midnight by an hour when the clocks change; from
// noon the same error stays within the day, and midnight() then finds its beginning.
int64_t beginningOf(const Player& player, int64_t day) {   // noon first, for a day may be an hour longer or shorter
  return Time::midnight(Time::midnight(player.world["firstDay"].whole()) + day * kDay + kDay / 2);
}

struct Times {                                             // in days
  int64_t start = 0, end = 0;                              // end 0: it runs for ever
  Json value{};
  bool isOver(int64_t day) const { return end && end <= day; }
};

// The latest that has begun, or else the next; nothing when it never comes again.
std::optional<Times> planned(const Player& player, const Json& row, int64_t day) {
  // The lowest number stands for no earlier run, so that no start lies before it.
  int64_t free = std::numeric_limits<int64_t>::min();      // the calendar goes on from then
  for (const Json& first : player.world[kAtFirst]) {
    if (first.el(1) != row.el(1)) continue;
    free = first.el(2).whole() + first.el(3).whole();
    // The run from the first days goes before the calendar's own row until its end, with its own
    // value.
    if (free > day) return Times{first.el(2).whole(), free, first.el(4)};
  }
  const int64_t begins = row.el(2).whole(), lasts = row.el(3).whole(), every = row.el(4).whole();
  Times times{begins, lasts ? begins + lasts : 0, row.el(5)};
  // The end is the first day without it, hence the +1. With begins 3, lasts 2, every 7, the first
  // run ends on day 5; on day 5 the start moves by (0 / 7 + 1) * 7 to 10, and on day 12 by 14 to
  // 17.
  if (every && times.isOver(day)) times.start += ((day - times.end) / every + 1) * every;
  while (every && times.start < free) times.start += every;
  if (lasts) times.end = times.start + lasts;
  // Nothing is left of a single run that is over, or of one that doesn't repeat and would begin
  // before the run of the first days has ended.
  return times.isOver(day) || times.start < free ? std::nullopt : std::optional(times);
}

// With the switch on, a row that isn't running gets one day from today, while one that runs keeps
// its real times.
std::optional<Times> timesOf(const Player& player, const Json& row, int64_t day) {
  const std::optional<Times> times = planned(player, row, day);
  return runsAll && (!times || times->start > day) ? Times{day, day + 1, row.el(5)} : times;
}

Json recordOf(const Player& player, const Json& activity, const Times& times) {
  Json record = Json::map({{"aid", activity},
                           {"startts", beginningOf(player, times.start)},
                           {"endts", times.end ? beginningOf(player, times.end) : 0},
                           {"avalue", times.value ? times.value : Json("")}});
  if (!times.end) record.set("noend", 1);
  return record;
}

struct Rule {
  RedSpot::Calls calls{};
  RedSpot::Next next{};
};
// Being local to the function, the table is built at the first call, so a static object in another
// file can enter its rule whatever the order in which files are initialised.
std::map<int64_t, Rule>& rules() {
  static std::map<int64_t, Rule> all;                      // they enter themselves before main() starts
  return all;
}

std::map<int64_t, Finished::HasAll>& ends() {
  static std::map<int64_t, Finished::HasAll> all;
  return all;
}

std::vector<CalendarTurns::Tell>& listeners() {
  static std::vector<CalendarTurns::Tell> all;
  return all;
}

const Later turns{"calendarTurns", [](Player& player, const Json&) {
                    player.push(kActivitiesChanged);
                    for (const CalendarTurns::Tell& tell : listeners()) tell(player);
                    // This sets the next timer; without it the calendar would turn once and then
                    // stand still.
                    followCalendar(player);
                  }};

}  // namespace

RedSpot::RedSpot(int64_t activity, Calls isCalling, Next next) {
  // try_emplace leaves the first rule in place and reports the second, which would otherwise be
  // lost without a word.
  if (!rules().try_emplace(activity, std::move(isCalling), std::move(next)).second)
    throw std::logic_error(fmt::format("activity {} has two rules for its red point", activity));
}

Json withRedSpots(const Player& player, const Json& activities) {
  Json all = Json::array();
  for (Json activity : activities) {
    const auto rule = rules().find(activity["aid"].whole());
    if (rule != rules().end()) activity.set("redspot", rule->second.calls(player) ? 1 : 0);
    all.add(activity);
  }
  return all;
}

int64_t nextRedSpot(const Player& player, const Json& activities) {
  int64_t next = 0;
  for (const Json& activity : activities) {
    const auto rule = rules().find(activity["aid"].whole());
    const int64_t when = rule == rules().end() || !rule->second.next ? 0 : rule->second.next(player);
    // What is due now or earlier is skipped, and 0 means nothing found yet: at 400, answers of 0,
    // 300, 700 and 500 give 500.
    if (when > player.now() && (next == 0 || when < next)) next = when;
  }
  return next;
}

Finished::Finished(int64_t activity, HasAll hasAll) {
  if (!ends().try_emplace(activity, std::move(hasAll)).second) throw std::logic_error(fmt::format("activity {} has two ends", activity));
}

// timetableOf doesn't ask these ends, so its list still holds what he has finished until it has
// passed through here.
Json unfinished(const Player& player, const Json& activities) {
  Json all = Json::array();
  for (const Json& activity : activities)
    if (const auto end = ends().find(activity["aid"].whole()); end == ends().end() || !end->second(player)) all.add(activity);
  return all;
}

Timetable timetableOf(const Player& player) {
  Timetable table;
  const int64_t day = today(player);
  bool changes = false;
  for (const Json& row : player.world[kCalendar]) {
    const std::optional<Times> times = timesOf(player, row, day);
    if (!times) continue;
    if (times->start <= day + 1) (times->start > day ? table.ahead : table.now).add(recordOf(player, row.el(1), *times));
    // A start further off than tomorrow is in neither list but still counts as a change: on day 3,
    // a start on day 5 makes next the midnight of day 4, when it is announced. If all that is left
    // runs for ever, next stays 0.
    changes = changes || times->start > day || times->end;
  }
  if (changes) table.next = beginningOf(player, day + 1);  // when others begin or are announced
  return table;
}

Json activityOf(const Player& player, int64_t activity) {
  const int64_t day = today(player);
  for (const Json& row : player.world[kCalendar]) {
    if (row.el(1).whole() != activity) continue;
    const std::optional<Times> times = timesOf(player, row, day);
    // The first row with this number decides, even if it isn't running and a later row has the
    // same number.
    return times && times->start <= day ? recordOf(player, row.el(1), *times) : Json();
  }
  return {};
}

bool isOver(const Player& player, std::string_view command) {
  constexpr std::string_view kMark = "Act";
  const size_t at = command.find(kMark);
  if (at == command.npos || command.starts_with("check")) return false;
  const std::string_view number = command.substr(at + kMark.size());
  int64_t activity = 0;
  // Reading stops at the first character that is no digit, so "doAct160" gives 160. Without digits
  // the number stays 0, and a number that the calendar doesn't know is not over.
  std::from_chars(number.data(), number.data() + number.size(), activity);
  const Json calendar = player.world[kCalendar];
  const bool isKnown = std::ranges::any_of(calendar, [activity](const Json& row) { return row.el(1).whole() == activity; });
  return isKnown && !activityOf(player, activity);
}

int64_t doneIn(const Player& player, int64_t activity, int deed, int64_t of) {
  const Json record = activityOf(player, activity);
  if (!record) return 0;
  // The count starts at the beginning of the present run, so a repeated activity starts again from
  // nothing.
  return didSince(player, record["startts"].whole(), deed, [of](int64_t each) { return of < 0 || each == of; });
}

void followCalendar(Player& player) {
  const Timetable table = timetableOf(player);
  Json begun = Json::array();
  for (const Json& activity : table.now)
    if (runs(player, activity, kDay) && player.line) begun.add(activity);
  for (const Json& activity : withRedSpots(player, begun))
    if (activity["redspot"].flag()) player.push(EventName::REDSPOT_UPDATE, activity["aid"]);
  if (table.next) turns.at(player, table.next);
}

CalendarTurns::CalendarTurns(Tell tell) { listeners().push_back(std::move(tell)); }

// This sets the switch and pushes nothing; the lists differ when they are next worked out.
void runAllActivities(bool on) { runsAll = on; }

}  // namespace server
