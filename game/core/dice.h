#pragma once
#include <algorithm>
#include <random>

inline int roll(int from, int to) {                        // one of these numbers, both included
  static std::mt19937 dice{std::random_device{}()};
  return std::uniform_int_distribution(from, std::max(from, to))(dice);
}
