// Gifts for the time that a lord has played today, one after the other.
#include "engine/time.h"
#include "server/activities.h"
#include "server/purse.h"

namespace {

constexpr int64_t kActivity = 146;
constexpr const char* kOnline = "online";

Json gifts(const Player& player) { return player.world["ladders"][std::to_string(kActivity)]; }
Json today(const Player& player) {                         // each day begins anew
  const Json record = player.world[kOnline];
  const bool isToday = Time::midnight(record["since"].whole()) == Time::midnight(player.now());
  return isToday ? record : Json::map({{"since", player.now()}, {"taken", 0}});
}
// When the next gift is due; 0 when he has had all.
int64_t due(const Json& record, const Json& all) {
  const Json next = all.el(record["taken"].whole() + 1);
  return next ? record["since"].whole() + next.el(1).whole() : 0;
}

Json info(Player& player) {
  constexpr int64_t kDay = 86400;
  const Json record = today(player), all = gifts(player);
  player.world.set(kOnline, record);
  Json list = Json::array();
  for (const Json& gift : all) list.add(Json::map({{"id", list.size() + 1}, {"time", gift.el(1)}, {"reward", gift.el(2)}}));
  const int64_t start = activityOf(player, kActivity)["startts"].whole(), at = due(record, all);
  Json progress = Json::map({{"day", (player.now() - start) / kDay + 1}});
  if (at > 0) {
    progress.set("id", record["taken"].whole() + 1);
    progress.set("rests", std::max<int64_t>(0, at - player.now()));
    progress.set("endts", at);
  }
  return ok(list, progress);
}

Json claim(Player& player) {
  Json record = today(player);
  const Json all = gifts(player);
  if (const int64_t at = due(record, all); at == 0 || at > player.now()) return refuse("时间未到");
  const int64_t number = record["taken"].whole() + 1;
  record.set("taken", number);
  player.world.set(kOnline, record);
  const Json reward = all.el(number).el(2);
  give(player, reward);
  return ok(reward);                                       // clients get this one as a text
}

const RedSpot redSpot{kActivity, [](const Player& player) {
                        const int64_t at = due(today(player), gifts(player));
                        return at > 0 && at <= player.now();
                      }};
const Command replies[] = {{"getAct146Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct146Reward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace
