#include "server/bonuses.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/activities.h"

namespace server {
namespace {
constexpr double kWhole = 10000;                           // rates come in ten-thousandths
}

int64_t techValue(const Player& player, int64_t type) {
  int64_t best = 0;
  for (const Json& finished : player.data("getTechFinishedInfo"))
    if (const Json row = ConfigData::find("tech", finished["tid"].whole()); row["ttype"].whole() == type)
      best = std::max(best, row["tvalue"].whole());
  return best;
}
double techRate(const Player& player, int64_t type) { return static_cast<double>(techValue(player, type)) / kWhole; }

double vipRate(const Player& player, const char* column) {
  const Json own = player.data("getPlayerInfo");
  return own["vip_ts"].whole() < player.now() ? 0 : ConfigData::find("vip", own["vip"].whole())[column].real() / kWhole;
}

double talentRate(const Player& player, int64_t talent, const char* column) {
  const Json own = player.data("getPlayerInfo");
  const bool lasts = rows::find(own["vip_talent"], "talent_type", talent)["ts"].whole() > player.now();
  return lasts ? ConfigData::find("vip", own["vip"].whole())[column].real() / kWhole : 0;
}

double buffRate(const Player& player, int64_t type) {
  int64_t sum = 0;
  for (const Json& group : player.data("getSvcBuffInfo"))
    if (const Json buff = group.el(type); buff.el(2).whole() > player.now()) sum += buff.el(1).whole();
  return static_cast<double>(sum) / kWhole;
}

double ownBuffRate(const Player& player, int64_t type) {
  int64_t sum = 0;
  for (const Json& buff : player.data("getUserBuffInfo"))
    if (buff["type"].whole() == type && buff["end_ts"].whole() > player.now()) sum += buff["int_value"].whole();
  return static_cast<double>(sum) / kWhole;
}

double hiringRate(const Player& player, int64_t troop) {
  constexpr int64_t kTwiceAsMany = 140, kAllTroops = 3000, kFoot = 1100, kArchers = 1300, kRiders = 2200;
  const int64_t tech = troop == SoldierType::FOOT ? kFoot : troop == SoldierType::ARCHER ? kArchers : kRiders;
  return techRate(player, tech) + (activityOf(player, kTwiceAsMany) ? 1 : 0) + vipRate(player, "soldier_rate") +
         talentRate(player, VIP_TALENT_TYPE::EMPLY_SPEED, "talent_soldier_rate") +
         std::max(buffRate(player, kAllTroops) + buffRate(player, kAllTroops + troop), ownBuffRate(player, USER_BUFF_TYPE::EMPLOY_SOLDIER_ADD));
}

}  // namespace server
