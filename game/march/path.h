#pragma once
#include <cstdint>
#include <vector>

#include "game/config/spot.h"

// The way of an army as the client foretells it: first along x or first along y, never across. The server decides.
struct MarchPath {
  struct Run {
    int fields = 0;
    double seconds = 0;
    bool isForeign = false;                                // around a famous town of another state
  };
  std::vector<Run> runs{};
  int fields = 0;
  int64_t seconds = 0;
};
MarchPath marchPath(Spot from, Spot to, int landType);   // the land is that of the target
