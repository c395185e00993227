// The daily sign-in: each day of it in a month brings what stands there in the calendar, and twice as much from some VIP level on.
#include "engine/time.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/tasks/welcome.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kActivity = 150;
constexpr const char* kCome = "cameBack";                  // after how many nights

struct Today {
  int64_t day = 1;                                         // of the calendar
  bool isTaken = false, isDoubled = false;
};
Today todayOf(const Player& player) {
  const Json last = player.world["signedIn"];
  const Time::Calendar then = Time::calendar(last["at"].whole()), now = Time::calendar(player.now());
  const int64_t day = std::min<int64_t>(last["day"].whole(), then.day);  // of the samples: no month has had more days
  if (Time::midnight(last["at"].whole()) == Time::midnight(player.now())) return {day, true, last["doubled"].flag()};
  return {then.year == now.year && then.month == now.month ? day + 1 : 1};
}

int64_t doubledFrom(const Json& row) { return row.el(2).whole(); }         // a VIP level, 0 for never
bool canDouble(const Player& player, const Today& today) {
  const int64_t level = doubledFrom(player.world["signIn"].el(today.day));
  return level > 0 && !today.isDoubled && player.profile().vip() >= level;
}

Json info(const Player& player) {
  const Today today = todayOf(player);
  Json days = Json::array();
  for (const Json& row : player.world["signIn"])
    days.add(Json::map({{"day", days.size() + 1}, {"reward", row.el(1)}, {"vip_double", doubledFrom(row)}}));
  const bool isWhole = today.isDoubled || (today.isTaken && doubledFrom(player.world["signIn"].el(today.day)) == 0);
  return ok(days, Json::map({{"day", today.day}, {"normal", today.isTaken ? 1 : 0}, {"vip", isWhole ? 1 : 0}}));
}

// What it brought, or nothing when all has been taken.
Json signIn(Player& player) {
  const Today today = todayOf(player);
  const bool doubles = canDouble(player, today);
  const std::string reward = player.world["signIn"].el(today.day).el(1).text();
  if (reward.empty() || (today.isTaken && !doubles)) return {};
  if (!today.isTaken) give(player, reward);
  if (doubles) give(player, reward);
  player.world.set("signedIn", Json::map({{"at", player.now()}, {"day", today.day}, {"doubled", today.isDoubled || doubles}}));
  const std::vector<int64_t> item = numbers(reward, '|');
  return Json::map({{"itemid", item[0]}, {"normal_count", today.isTaken ? 0 : item[1]}, {"vip_count", doubles ? item[1] : 0}});
}

// At the entry: once a day, and on the first one not while the tutorial leads him. Who has been away for a night is told of it.
Json greet(Player& player) {
  constexpr int64_t kGreeted = 10;
  constexpr int kNight = 4;                                // its hour
  if (const int64_t left = leftAt(player); left > 0 && nextHour(left, kNight) <= player.now()) {
    const int64_t nights = player.world[kCome].whole() + 1;
    player.world.set(kCome, nights);
    welcome(player, "day", nights + 1);
  }
  const bool isFirstDay = dayOf(player, player.world["firstDay"].whole()) == 1;
  if (todayOf(player).isTaken || (isFirstDay && player.profile().level() < kGreeted)) return refuse("");
  return ok(0, signIn(player));
}

Json claim(Player& player) {
  const Json result = signIn(player);
  return result ? ok(result) : refuse("今日奖励已领取");
}

const RedSpot redSpot{kActivity, [](const Player& player) { return !todayOf(player).isTaken || canDouble(player, todayOf(player)); }};
const Command replies[] = {{"getAct150Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct150Reward", [](Player& player, const Json&) { return claim(player); }},
                           {"doAct150Reward", [](Player& player, const Json&) { return greet(player); }}};

}  // namespace
}  // namespace server
