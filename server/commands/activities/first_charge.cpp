// The gift of the first recharge. Nobody can pay here: who has a VIP level has done so before.
#include "server/activities.h"
#include "server/ladder.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kActivity = 1002;
using enum StepStatus::Id;

// The flag is asked first, because vip_exp stays above 0 after the gift is taken and would make it
// Ready again.
StepStatus::Id statusOf(const Player& player) {
  if (player.world["firstChargeTaken"].flag()) return Taken;
  return player.data("getPlayerInfo")["vip_exp"].whole() > 0 ? Ready : Open;
}

Json info(const Player& player) {
  // The start and end shown to the client come from this record, so without it there is nothing to
  // answer.
  const Json activity = activityOf(player, kActivity);
  if (!activity) return refuse("活动已关闭");
  return ok(Json::map(
      {{"startts", activity["startts"]}, {"endts", activity["endts"]}, {"status", statusOf(player)}, {"reward", player.world["firstCharge"]}}));
}

Json claim(Player& player) {
  // Both Open and Taken are refused, each with a text of its own.
  if (statusOf(player) != Ready) return refuse(statusOf(player) == Taken ? "已领取" : "尚未充值");
  // Set before the gift is given, so that statusOf() says Taken from here on.
  player.world.set("firstChargeTaken", 1);
  return ok(give(player, player.world["firstCharge"]));
}

const RedSpot redSpot{kActivity, [](const Player& player) { return statusOf(player) == Ready; }};
const Command replies[] = {{"getAct1002Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct1002Reward", [](Player& player, const Json&) { return claim(player); }}};

}  // namespace
}  // namespace server
