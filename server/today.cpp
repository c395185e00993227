/*
 * Reckons days, weeks and hours by the calendar of Time, and keeps for each player what he did and
 * how long he played. Nothing is reset at midnight: counts are stored with their day, and an older
 * day reads as 0.
 */
#include "server/today.h"

#include <chrono>

#include "engine/time.h"

namespace server {
namespace {
constexpr const char *kPlayed = "played", *kLeft = "left";
}

int64_t weekOf(int64_t now) {
  using namespace std::chrono;
  // That Monday begins week 0: the 11th, a Sunday, is six days later and still 0, the 12th is 1.
  constexpr sys_days kFirstMonday{1970y / 1 / 5};
  const Time::Calendar today = Time::calendar(now);        // by its date: midnight isn't the same moment everywhere
  const sys_days date = year{today.year} / today.month / today.day;
  return (date - kFirstMonday) / weeks{1};
}

int64_t nextWeek(int64_t now) {
  // It goes from midnight to midnight, since a day needn't have 24 hours.
  int64_t day = Time::midnight(now);
  while (weekOf(day) == weekOf(now)) day = Time::nextMidnight(day);
  return day;
}

int64_t doneToday(const Player& player, std::string_view what) {
  const Json done = player.world["today"][what];
  return Time::midnight(done["day"].whole()) == Time::midnight(player.now()) ? done["count"].whole() : 0;
}

void countToday(Player& player, std::string_view what) {
  player.set("today", what, Json::map({{"day", Time::midnight(player.now())}, {"count", doneToday(player, what) + 1}}));
}

int64_t hourOf(int64_t time, int hour) {
  const Time::Calendar day = Time::calendar(time);
  return Time::stamp({day.year, day.month, day.day, hour});
}

int64_t nextHour(int64_t now, int hour) {
  const int64_t today = hourOf(now, hour);
  // At the very hour itself the next day is meant.
  return today > now ? today : hourOf(Time::nextMidnight(now), hour);
}

int64_t nextFriday(int64_t now, int hour) {
  constexpr int kFriday = 5;
  int64_t time = nextHour(now, hour);
  while (Time::calendar(time).weekday != kFriday) time = nextHour(time, hour);
  return time;
}

int64_t dayOf(const Player& player, int64_t since) {
  constexpr int64_t kDay = 86400;
  // Half a day is added so that a day of 23 hours still counts: (82800 + 43200) / 86400 is 1,
  // which makes it day 2.
  return (Time::midnight(player.now()) - Time::midnight(since) + kDay / 2) / kDay + 1;
}

int64_t playedToday(const Player& player) {
  const Json played = player.world[kPlayed];
  const int64_t midnight = Time::midnight(player.now()), upTo = played["upTo"].whole();
  const int64_t before = upTo >= midnight ? played["seconds"].whole() : 0;
  // What ran before midnight is left out: last counted at 23:50, he has 600 seconds at 00:10.
  // Without a line the time since then isn't his.
  return player.line ? before + player.now() - std::max(midnight, upTo) : before;
}
void countPlayed(Player& player) {
  // On arrival this has to run before he gets his line, on leaving while he still has it. The old
  // "upTo" is saved before the next step overwrites it.
  if (!player.line) player.world.set(kLeft, player.world[kPlayed]["upTo"]);              // he comes
  player.world.set(kPlayed, Json::map({{"seconds", playedToday(player)}, {"upTo", player.now()}}));
}
int64_t leftAt(const Player& player) { return player.world[kLeft].whole(); }

}  // namespace server
