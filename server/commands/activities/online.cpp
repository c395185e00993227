// Gifts for the time that a lord has played today, one after the other.
#include <optional>

#include "engine/time.h"
#include "server/activities.h"
#include "server/endings.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kActivity = 146;
constexpr const char* kGifts = "onlineGifts";

Json gifts(const Player& player) { return player.world["ladders"][std::to_string(kActivity)]; }
int64_t taken(const Player& player) { return doneToday(player, kGifts); }
// How long he must still stay for the next one; nothing when he has had all.
std::optional<int64_t> rest(const Player& player) {
  const Json next = gifts(player).el(taken(player) + 1);
  return next ? std::optional(std::max<int64_t>(0, next.el(1).whole() - playedToday(player))) : std::nullopt;
}
bool isReady(const Player& player) { return rest(player) == 0; }

Json info(const Player& player) {
  const int64_t began = activityOf(player, kActivity)["startts"].whole(), came = player.world["firstDay"].whole();
  Json list = Json::array(), progress = Json::map({{"day", dayOf(player, std::max(began, came))}});
  for (const Json& gift : gifts(player)) list.add(Json::map({{"id", list.size() + 1}, {"time", gift.el(1)}, {"reward", gift.el(2)}}));
  if (const auto seconds = rest(player)) {
    progress.set("id", taken(player) + 1);
    progress.set("rests", *seconds);
    progress.set("endts", player.now() + *seconds);
  }
  return ok(list, progress);
}

Json claim(Player& player) {
  if (!isReady(player)) return refuse("时间未到");
  countToday(player, kGifts);
  const Json reward = gifts(player).el(taken(player)).el(2);
  give(player, reward);
  player.push(kActivitiesChanged);                         // and it waits for the next one
  return ok(reward);                                       // clients get this one as a text
}

// What he has stayed for and not fetched comes by letter in the last second of each day.
void sendRest(Player& player, const Json&) {
  if (player.now() + 1 != Time::nextMidnight(player.now())) return;        // of days before he was there
  std::vector<std::string> rest;
  for (; isReady(player); countToday(player, kGifts)) rest.push_back(gifts(player).el(taken(player) + 1).el(2).text());
  sendGift(player, "在线有礼", "昨日的在线有礼，主公尚未领取的已随信送到，请主公收下。", together(rest));
}
const std::vector<Ending> nights = [] {
  constexpr int64_t kDay = 86400, kLongest = 9;            // days that it runs at most
  std::vector<Ending> all;
  for (int64_t left = 0; left < kLongest; ++left) all.emplace_back(kActivity, sendRest, left * kDay + 1);
  return all;
}();

const RedSpot redSpot{kActivity, isReady, [](const Player& player) {
                        const std::optional<int64_t> seconds = rest(player);
                        return seconds ? player.now() + *seconds : 0;
                      }};
const Command replies[] = {{"getAct146Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct146Reward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace
}  // namespace server
