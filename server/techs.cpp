/*
 * Looks through a player's finished technologies for the highest value of one type, never below 0;
 * techRate() gives it as a fraction, 1500 as 0.15.
 */
#include "server/techs.h"

#include "game/config/config_data.h"

namespace server {

int64_t techValue(const Player& player, int64_t type) {
  int64_t best = 0;
  for (const Json& finished : player.data("getTechFinishedInfo"))
    if (const Json row = ConfigData::find("tech", finished["tid"].whole()); row["ttype"].whole() == type)
      best = std::max(best, row["tvalue"].whole());
  return best;
}
double techRate(const Player& player, int64_t type) {
  constexpr double kWhole = 10000;                         // rates come in ten-thousandths
  return static_cast<double>(techValue(player, type)) / kWhole;
}

}  // namespace server
