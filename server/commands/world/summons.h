#pragma once
#include "server/player.h"

namespace server {

struct Call {
  int64_t begun = 0, come = 0;                             // when, and how many have followed it; 0 without one
};
void addSummons(Json& castle, Call, int64_t now);          // to its record on the map, while it lasts
Call officersCall(const Json& person, int64_t now);        // the last one of a made-up player
Call ownCall(const Player&);
void takePlace(Player&, int64_t caller);                   // he has followed that one

}  // namespace server
