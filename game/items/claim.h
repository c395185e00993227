#pragma once
#include <cstdint>

// How a reward stands that has to be earned.
enum class Claim { Open, Ready, Taken };
constexpr Claim claimOf(int64_t status) {                  // as most replies have it: 1 is ready, 2 taken
  return status == 1 ? Claim::Ready : status == 2 ? Claim::Taken : Claim::Open;
}
constexpr Claim claimOf(bool isTaken, bool isReached) { return isTaken ? Claim::Taken : isReached ? Claim::Ready : Claim::Open; }
