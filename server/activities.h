#pragma once
#include "server/player.h"

// Whether something can be claimed or done in an activity of the local game, asked whenever a client fetches the list:
// const RedSpot signIn{150, [](const Player& player) { return ...; }};
struct RedSpot {
  using Calls = std::function<bool(const Player&)>;
  RedSpot(int64_t activity, Calls);
};
Json withRedSpots(const Player&, const Json& activities);  // what has no rule stays as the world file says
