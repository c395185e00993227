#pragma once
#include "server/player.h"

namespace server {

// A prize of some board: its place there, counted from 1, and what it brought.
struct Drawn {
  int place = 0;
  Json gain{};
};
std::vector<Drawn> draw(Player&, const Json& prizes, int count = 1);   // by chance, each time out of all; books what they bring
std::vector<std::string> leftDraws(const Json& prizes, int64_t count);    // what those would have brought that he has earned and not made
Json placeRewards(const Json& steps);                      // what places of a ranking bring, of [first, last, reward], as clients read them

}  // namespace server
