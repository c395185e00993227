// What a player finds when he enters: how far the tutorial has led him, the sign-in of the day, gifts that wait for him.
#include "server/purse.h"

namespace {

Json signIn(Player& player) {
  constexpr int64_t kDay = 86400;
  const int64_t today = player.now() / kDay;
  if (player.world["signedIn"].whole() == today) return refuse("今日已签到");
  player.world.set("signedIn", today);
  const Json reward = player.world["signInReward"];
  present(player, Json::array({Json::map({{"itemid", reward["itemid"]}, {"count", reward["normal_count"].whole() + reward["vip_count"].whole()}})}));
  return ok(0, reward);
}

Json takeGifts(Player& player) {
  const Json gifts = player.world["gifts"];
  for (const Json& gift : gifts) present(player, gift["reward"]);
  player.world.set("gifts", Json::array());
  return ok(gifts);
}

const Command replies[] = {
    {"checkGuideFinished",
     [](Player& player, const Json& arguments) { return ok(arguments.el(1).whole() <= player.world["guided"].whole() ? 1 : 0); }},
    {"checkWildArroundCastle", [](Player& player, const Json&) { return ok(Json::map({{"ts", player.now() + 600}})); }},
    {"doAct150Reward", [](Player& player, const Json&) { return signIn(player); }},
    {"getSysStagingData", [](Player& player, const Json&) { return takeGifts(player); }}};

}  // namespace
