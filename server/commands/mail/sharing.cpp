// Reports that are shared with the server: some are free each day.
#include "server/purse.h"

namespace {

Json shareReport(Player& player) {
  const Json today = player.data("getShareMailCountInfo");
  if (today["count"].whole() >= today["max"].whole() && !payGold(player, today["gold"].whole())) return refuse("元宝不足");
  player.set("getShareMailCountInfo", "count", today["count"].whole() + 1);
  return player.world["getShareMailCountInfo"];
}

const Command replies[] = {
    {"shareBattleLog", [](Player& player, const Json&) { return shareReport(player); }},
    {"shareSpyLog", [](Player& player, const Json&) { return shareReport(player); }},
};

}  // namespace
