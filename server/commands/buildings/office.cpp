// The government office: what the city yields, what is in force there, and what has happened lately.
#include "server/commands/buildings/office.h"

#include "game/core/rows.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/fields.h"
#include "server/purse.h"

namespace {

constexpr int64_t kHours[] = {8, 24};                      // of protection: by the first item, and by the second
constexpr int64_t kPrices[] = {80, 200};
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
  if (kind < 1 || kind > std::ssize(kPrices)) return refuse("没有这种保护");
  if (!payGold(player, kPrices[kind - 1])) return refuse("元宝不足");
  protect(player, kind);
  return ok();
}

const Command replies[] = {
    {"getGovInfo", [](Player& player, const Json&) { return office(player); }},
    {"doLockCastleByGold", [](Player& player, const Json& arguments) { return buyProtection(player, arguments.el(1).whole()); }}};

}  // namespace

void protect(Player& player, int64_t kind) {
  const int64_t until = std::max(player.now(), player.data("getPlayerInfo")["protect_ts"].whole());
  player.set("getPlayerInfo", "protect_ts", until + kHours[kind - 1] * 3600);
}
