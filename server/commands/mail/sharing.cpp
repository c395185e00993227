// What is shared with the server: some is free each day.
#include "server/purse.h"
#include "server/today.h"

namespace {

Json shareReport(Player& player) {
  const Json today = player.data("getShareMailCountInfo");
  if (today["count"].whole() >= today["max"].whole() && !payGold(player, today["gold"].whole())) return refuse("元宝不足");
  player.set("getShareMailCountInfo", "count", today["count"].whole() + 1);
  return player.world["getShareMailCountInfo"];
}

// Heroes, treasures and the like count together. He is asked before he pays: nothing is shared until he says so.
Json shareThing(Player& player, bool pays) {
  constexpr int64_t kFree = 3, kGold = 20;
  const int64_t count = doneToday(player, "sharing") + 1;
  if (pays && !payGold(player, kGold)) return refuse("元宝不足");
  if (pays || count <= kFree) countToday(player, "sharing");
  return ok(Json::map({{"do_count", count}, {"max", kFree}, {"gold", kGold}}));
}

const Command replies[] = {
    {"shareHeroLog", [](Player& player, const Json& arguments) { return shareThing(player, arguments.el(2).flag()); }},
    {"shareHeroStarLog", [](Player& player, const Json& arguments) { return shareThing(player, arguments.el(2).flag()); }},
    {"shareSeasonTalisman", [](Player& player, const Json& arguments) { return shareThing(player, arguments.el(2).flag()); }},
    {"shareBattleLog", [](Player& player, const Json&) { return shareReport(player); }},
    {"sharePersonalArenaLog", [](Player& player, const Json&) { return shareReport(player); }},
    {"shareResBattleLog", [](Player& player, const Json&) { return shareReport(player); }},
    {"shareSpyLog", [](Player& player, const Json&) { return shareReport(player); }},
};

}  // namespace
