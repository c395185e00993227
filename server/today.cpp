#include "server/today.h"

#include "engine/time.h"

int64_t weekOf(int64_t now) {
  constexpr int64_t kFirstMonday = 4 * 86400, kWeek = 7 * 86400;
  return (Time::midnight(now) - kFirstMonday) / kWeek;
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
