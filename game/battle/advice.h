#pragma once
#include "game/ui/runs.h"

// What would have helped in a mission of the campaign: the first thing that the player should have reached before it, and has not.
struct Advice {
  Runs text{};
  std::string button{};                                    // empty: he can only be told
  Fn go{};                                                 // to where he can make up for it
};
Advice adviceFor(int mission);
