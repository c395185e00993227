#pragma once
#include <cstdint>
#include <string>

// All clocks come from here, so that tests can set them.
namespace Time {
double wall();                                             // seconds since 1970, with fractions
double steady();                                           // for motion: never jumps
double processor();                                        // what this process has used: for measuring only

struct Calendar {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, weekday = 0;
};                                                         // Sunday is 0
Calendar calendar(int64_t stamp);                          // in the time zone of the device, and within the years 1 to 9999
std::string text(int64_t stamp, const char* form);         // the same, written as strftime() does
int64_t stamp(const Calendar&);
int64_t zone(int64_t stamp);                               // how many seconds the device was ahead of UTC then
int64_t midnight(int64_t stamp);                           // when that day began: the same for all of it
int64_t nextMidnight(int64_t stamp);                       // when it ends: a day may be an hour longer or shorter

void freeze(double wall);                                  // from now on time moves only by advance()
void advance(double seconds);
void thaw();
}  // namespace Time
