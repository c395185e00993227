/*
 * Turns counts and flags into gold prices and the next stage of a visit, without keeping any
 * state.
 */
#include "game/wars/rules.h"

#include <algorithm>

int64_t rescuePrice(int64_t rescuesBefore, bool hasBook) {
  constexpr int64_t kPrices[] = {10, 100, 200, 400};
  // With a book, 0, 1 and 2 earlier rescues cost 0, 10 and 100; beyond the table the price stays
  // at 400.
  const int64_t step = rescuesBefore - (hasBook ? 1 : 0);
  return step < 0 ? 0 : kPrices[std::min<int64_t>(step, std::ssize(kPrices) - 1)];
}

int64_t Visit::price() const {
  constexpr int64_t kPrices[] = {0, 100, 200, 400};
  return kPrices[round];
}

Visit visitOf(const Json& search, bool isVictor) {
  constexpr int kMost = 3;
  const int gone = std::max(0, search["round"].as<int>()) - (isVictor ? 1 : 0);       // the victors have one more, for nothing
  if (search["task"].whole() != 0 && !search["status"].flag()) return {Visit::Named, std::clamp(gone, 0, kMost)};
  if (gone >= kMost) return {Visit::UsedUp, kMost};
  // A victor at round 0 has gone -1, hence next 0: he is greeted, at price 0.
  const int next = std::max(0, gone + 1);
  return {next == 0 ? Visit::Greets : Visit::WantsWine, next};
}
