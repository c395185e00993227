/*
 * Keeps one password for each player under "itemLock" and tells other commands whether a given one
 * fails to open it. What is stored has gone through sealed, and comparisons go through opens.
 * Every reading passes lockOf, which compares the reset time with the clock, so a forced opening
 * takes effect without a timer.
 */
#include "server/commands/items/lock.h"

#include "server/password.h"

namespace server {
namespace {

constexpr int64_t kForce = 259200;                         // how long it takes to open without the password

Json lockOf(const Player& player) {                        // {password, reset}; nothing when there is none, or none any more
  const Json lock = player.world["itemLock"];
  // Zero means that no forced opening is under way. Begun at 1000, it sets 261200 - 1000 = 260200
  // as the time from which the lock counts as gone.
  const int64_t reset = lock["reset"].whole();
  return reset > 0 && reset <= player.now() ? Json() : lock;
}

Json setPassword(Player& player, const Json& old, const std::string& next) {
  // Without a lock any old password will do, which is how the first one gets set. The new lock
  // starts with reset 0, so changing the password also ends a forced opening.
  if (locked(player, old)) return refuse("原密码错误");
  if (next.empty()) return refuse("请您输入密码");
  player.world.set("itemLock", Json::map({{"password", sealed(next)}, {"reset", 0}}));
  return ok();
}

// Serves both starting and cancelling, where the time is 0. Starting again while one is running
// puts the end off, since the time is simply overwritten.
Json force(Player& player, int64_t when) {
  if (!lockOf(player)) return refuse("您尚未设置密码");
  player.set("itemLock", "reset", when);
  return ok(Json::map({{"reset_ts", when}}));
}

const Command replies[] = {
    {"getUserLockInfo",
     [](Player& player, const Json&) {
       const Json lock = lockOf(player);
       return ok(Json::map({{"is_lock", lock ? 1 : 0}, {"reset_ts", lock["reset"].whole()}}));
     }},
    {"setUserLock", [](Player& player, const Json& arguments) { return setPassword(player, arguments.el(1), arguments.el(2).text()); }},
    {"resetUserLock", [](Player& player, const Json&) { return force(player, player.now() + kForce); }},
    {"cancelResetUserLock", [](Player& player, const Json&) { return force(player, 0); }},
};

}  // namespace

bool locked(const Player& player, const Json& password) {
  const Json lock = lockOf(player);
  return lock && !opens(lock["password"].text(), password.text());
}

}  // namespace server
