#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

// One amount and another, less when it is below 0. What the server names can be anything, so the sum stops at what a number can hold.
constexpr int64_t plus(int64_t amount, int64_t more) {
  int64_t sum = 0;
  if (!__builtin_add_overflow(amount, more, &sum)) return sum;
  return more > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

// The same of a product.
constexpr int64_t times(int64_t amount, int64_t count) {
  int64_t product = 0;
  if (!__builtin_mul_overflow(amount, count, &product)) return product;
  return (amount < 0) == (count < 0) ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

// How much of the whole that is, in percent, for bars. Without a whole it is as empty, or as full, as the last argument says.
constexpr double percentOf(int64_t part, int64_t whole, double otherwise = 0) {
  return whole > 0 ? 100.0 * static_cast<double>(part) / static_cast<double>(whole) : otherwise;
}

// A real number as a whole one: halves go up, also below 0. Whatever the server has sent for it, sums and prices of it fit.
inline int64_t rounded(double value) {
  constexpr double kMost = 1e15;
  return static_cast<int64_t>(std::floor(std::max(-kMost, std::min(kMost, value)) + 0.5));
}
