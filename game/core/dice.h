#pragma once
#include <algorithm>
#include <random>

inline std::mt19937& dice() {
  static std::mt19937 all{std::random_device{}()};
  return all;
}
inline int roll(int from, int to) { return std::uniform_int_distribution(from, std::max(from, to))(dice()); }   // one of these numbers, both included
template <class List> void shuffle(List& all) { std::ranges::shuffle(all, dice()); }
