#pragma once
#include "server/player.h"

namespace server {

Json fields(Player&);                                      // the rows of all that he has been told of
Json levies(Player&);                                      // how many are free, and since when the next one is coming
Json outputSources(Player&);                               // what an hour yields, and the bonuses on it
Json yieldOfALevy(Player&);                                // all of that together, of each resource in their order
void setField(Player&, int64_t pos, int64_t type, int64_t level);

}  // namespace server
