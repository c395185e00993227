#include "engine/time.h"

#include <chrono>
#include <ctime>
#include <optional>

namespace {
std::optional<double> frozen;                              // what tests have set
double moved = 0;                                          // by advance()

template <class C> double seconds() { return std::chrono::duration<double>(C::now().time_since_epoch()).count(); }
}  // namespace

double Time::wall() { return frozen ? *frozen + moved : seconds<std::chrono::system_clock>(); }
double Time::steady() { return frozen ? moved : seconds<std::chrono::steady_clock>(); }
double Time::processor() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

Time::Calendar Time::calendar(int64_t stamp) {
  const std::time_t when = stamp;
  std::tm parts{};
  localtime_r(&when, &parts);
  return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec, parts.tm_wday};
}

int64_t Time::stamp(const Calendar& day) {
  std::tm parts{};
  parts.tm_year = day.year - 1900, parts.tm_mon = day.month - 1, parts.tm_mday = day.day;
  parts.tm_hour = day.hour, parts.tm_min = day.minute, parts.tm_sec = day.second, parts.tm_isdst = -1;
  return std::mktime(&parts);
}

void Time::freeze(double wall) { frozen = wall, moved = 0; }
void Time::advance(double seconds) { moved += seconds; }
void Time::thaw() { frozen.reset(); }
