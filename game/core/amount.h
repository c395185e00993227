#pragma once
#include <cstdint>
#include <limits>

// One amount and another, less when it is below 0. What the server names can be anything, so the sum stops at what a number can hold.
constexpr int64_t plus(int64_t amount, int64_t more) {
  int64_t sum = 0;
  if (!__builtin_add_overflow(amount, more, &sum)) return sum;
  return more > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}
