#pragma once
#include <cstdint>

// What no bonus of a lord changes about a march.
constexpr int kFieldForSoldiers = 16;                      // seconds a field, for who fetches soldiers
constexpr int64_t marchFood(int64_t seconds, int64_t soldiers) {   // what they eat on the way
  constexpr int64_t kASecond = 5, kSoldiersForOne = 10;
  return seconds * kASecond + (soldiers + kSoldiersForOne - 1) / kSoldiersForOne;
}
