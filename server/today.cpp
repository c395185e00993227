#include "server/today.h"

#include <chrono>

#include "engine/time.h"

int64_t weekOf(int64_t now) {
  using namespace std::chrono;
  constexpr sys_days kFirstMonday{1970y / 1 / 5};
  const Time::Calendar today = Time::calendar(now);        // by its date: midnight isn't the same moment everywhere
  const sys_days date = year{today.year} / today.month / today.day;
  return (date - kFirstMonday) / weeks{1};
}

int64_t doneToday(const Player& player, std::string_view what) {
  const Json done = player.world["today"][what];
  return Time::midnight(done["day"].whole()) == Time::midnight(player.now()) ? done["count"].whole() : 0;
}

void countToday(Player& player, std::string_view what) {
  Json all = player.world["today"] ? player.world["today"] : Json::map();
  all.set(what, Json::map({{"day", Time::midnight(player.now())}, {"count", doneToday(player, what) + 1}}));
  player.world.set("today", all);
}
