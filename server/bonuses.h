#pragma once
#include "server/player.h"

namespace server {

// How technologies, VIP and buffs change what a player does, as his client foretells it. Rates are fractions: 0.15 for fifteen percent.
int64_t techValue(const Player&, int64_t type);            // the best of that kind, 0 without one
double techRate(const Player&, int64_t type);              // the same for those that are rates
double vipRate(const Player&, const char* column);         // while his VIP lasts
double talentRate(const Player&, int64_t talent, const char* column);   // of a VIP talent, while that lasts
double buffRate(const Player&, int64_t type);              // of the server's buffs
double ownBuffRate(const Player&, int64_t type);           // of his own: USER_BUFF_TYPE
double hiringRate(const Player&, int64_t troop);           // more soldiers a minute

}  // namespace server
