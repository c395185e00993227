#pragma once
#include "server/player.h"

Json fields(Player&);                                      // the rows of all that he has been told of
Json yieldOfALevy(Player&);                                // of each resource, in their order
void setField(Player&, int64_t pos, int64_t type, int64_t level);
