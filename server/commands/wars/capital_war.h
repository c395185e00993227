#pragma once
#include "server/player.h"

namespace server {

// The war over the capital: each Friday evening one for all players, then a banquet of the victors, and the wait for the next.
namespace CapitalPhase {
enum Id : int { War = 1, Banquet = 2, Waiting = 3 };
}
// Its record: status, a phase; state, who holds it; start_ts, end_ts; cid, so many wars; level
inline Json capitalRecord(const Player& player) { return player.everybody->world["capitalWar"]; }

}  // namespace server
