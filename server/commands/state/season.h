#pragma once
#include "server/player.h"

namespace server {

// The seasons of the imperial city are the same for all who play. That of a moment, or the last one in the days between two: turn (0 is the first),
// season (1 to 6), start_ts, harvest_ts, end_ts, and next_ts, when another begins.
Json seasonAt(const Player&, int64_t when);
int64_t entersSeason(const Player&);                       // when the map of a new player becomes that of the season; 0: never
bool countsPoints(const Player&);                          // he is in a season, and its harvest hasn't begun
int64_t seasonAwake(const Player&);                        // whose treasures show all that is in them: 1 to 6, 0 for none

}  // namespace server
