#pragma once
#include "game/config/spot.h"
#include "server/player.h"

namespace server {

// The cities of the imperial season, which states build up, furnish and make their capital. Each is one record for all who play.
// Its "castle_lv" is 1 to 6, its "capital_lv" a stage.
namespace CityStage {
enum Id : int { City = 0, Founded = 1, Capital = 2 };      // Founded: it becomes the capital of its state
}
inline constexpr int64_t kHighestCity = 5, kCapitalCity = 6;               // levels
Json innerCastles(const Player&);                          // those that somebody has built at, by castle id
Json innerCastle(const Player&, Spot);
void changeInnerCastle(Player&, Spot, const Player::Change&);
int64_t capitalOf(const Player&, Spot site);               // the state whose capital it is; 0 for none

// Its houses: the inner ones by "0", the outer ones by "1".
inline constexpr const char *kInner = "0", *kOuter = "1";
Json housesOf(const Player&, Spot);

}  // namespace server
