// The government office: what the city yields, what is in force there, and what has happened lately.
#include "game/core/rows.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/fields.h"
#include "server/purse.h"

namespace {

constexpr int kOfficer = 3;                                // of the talents

Json inForce(const Player& player) {
  Json all = Json::array();
  for (const Json& buff : player.data("getUserBuffInfo"))
    if (buff["end_ts"].whole() > player.now()) all.add(Json::map({{"buff", Json::map({{"buffid", buff["buffid"]}, {"endts", buff["end_ts"]}})}}));
  const int64_t rented = rows::find(player.data("getBuildingTeamInfo"), "team_id", 2)["team_endts"].whole();
  all.add(Json::map({{"pro_ts", player.data("getPlayerInfo")["protect_ts"]}}));
  all.add(Json::map({{"build_team_ts", rented}, {"state", rented > player.now() ? "idle" : "lock"}}));
  return all;
}

Json office(Player& player) {
  const Json news = player.world["cityNews"];
  const Json offers = player.data("getPlayerInfo")["ulevel"].whole() >= 40 ? Json::array({1}) : Json::array();
  return ok(inForce(player), outputSources(player), news["military"], news["city"], levies(player), hires(player, kOfficer),
            talentOffer(player, kOfficer), offers);
}

Json buyProtection(Player& player, int64_t kind) {
  constexpr std::pair<int64_t, const char*> kOffers[] = {{80, "15|28800"}, {200, "15|86400"}};         // for gold, eight hours and a day
  if (kind < 1 || kind > std::ssize(kOffers)) return refuse("没有这种保护");
  if (!payGold(player, kOffers[kind - 1].first)) return refuse("元宝不足");
  give(player, kOffers[kind - 1].second);
  return ok();
}

const Command replies[] = {
    {"getGovInfo", [](Player& player, const Json&) { return office(player); }},
    {"doLockCastleByGold", [](Player& player, const Json& arguments) { return buyProtection(player, arguments.el(1).whole()); }}};

}  // namespace
