/*
 * Reads the clocks, and turns stamps into local dates and back. While frozen holds a value, wall()
 * and steady() leave the system's clocks and follow moved, which advance() adds to; processor()
 * stays real. The calendar functions work on the stamp they are given and never look at a clock.
 */
#include "engine/time.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <ctime>
#include <optional>

namespace {
std::optional<double> frozen;                              // what tests have set
double moved = 0;                                          // by advance()

std::tm local(int64_t stamp) {                             // whatever a server sends for a time
  // A day is left free at both ends, so that no zone's offset can carry the local date out of the
  // years.
  constexpr int64_t kDay = 86400, kFirst = -62135596800 + kDay, kLast = 253402300799 - kDay;
  const std::time_t when = std::clamp(stamp, kFirst, kLast);
  std::tm parts{};
  localtime_r(&when, &parts);
  return parts;
}

template <class C> double seconds() { return std::chrono::duration<double>(C::now().time_since_epoch()).count(); }
}  // namespace

double Time::wall() { return frozen ? *frozen + moved : seconds<std::chrono::system_clock>(); }
double Time::steady() { return frozen ? moved : seconds<std::chrono::steady_clock>(); }
double Time::processor() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

Time::Calendar Time::calendar(int64_t stamp) {
  const std::tm parts = local(stamp);
  return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec, parts.tm_wday};
}

std::string Time::text(int64_t stamp, const char* form) {
  const std::tm parts = local(stamp);
  std::array<char, 64> letters{};
  // strftime() gives 0 when the text and its closing zero don't fit into the array; the result is
  // then empty.
  return {letters.data(), std::strftime(letters.data(), letters.size(), form, &parts)};
}

int64_t Time::stamp(const Calendar& day) {
  std::tm parts{};
  parts.tm_year = day.year - 1900;
  parts.tm_mon = day.month - 1;
  parts.tm_mday = day.day;
  parts.tm_hour = day.hour;
  parts.tm_min = day.minute;
  parts.tm_sec = day.second;
  // Leaves it to mktime() to find out whether summer time holds then.
  parts.tm_isdst = -1;
  return std::mktime(&parts);
}

int64_t Time::zone(int64_t when) { return local(when).tm_gmtoff; }

int64_t Time::midnight(int64_t when) {
  const Calendar day = calendar(when);
  return stamp({day.year, day.month, day.day});
}
int64_t Time::nextMidnight(int64_t when) {
  const Calendar day = calendar(when);
  // mktime() carries the extra day over: 32 January becomes 1 February. Adding 86400 seconds would
  // miss midnight when the clocks change.
  return stamp({day.year, day.month, day.day + 1});
}

void Time::freeze(double wall) {
  frozen = wall;
  moved = 0;
}
void Time::advance(double seconds) { moved += seconds; }
void Time::thaw() { frozen.reset(); }
