#pragma once
#include "engine/json.h"

// Where the player looks for treasure, and what it costs.
namespace Uinfo {
struct Dig {
  int round = 100;                                         // anywhere but at his target
  int64_t target = 0;                                      // a castle id
  bool done = false;
};
Dig getMyDig();
int64_t getDigCost(int round);
}  // namespace Uinfo
void keepMyDig(const Json& record);                        // for getMyDig(): the fifth element of "getUserStateDinner"
