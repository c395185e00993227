/*
 * Plans the way of a running light as a list of cells, each with the updates it stays lit, ending
 * on the drawn cell and slowing down before it.
 */
#include "game/draws/lights.h"

std::vector<LightStep> lightOverPackets(const std::vector<int>& closed, int drawn) {
  constexpr double kPace = 3, kLongest = 24;               // updates for a step
  constexpr int kLast = 5;                                 // steps that are slower and slower, the more packets the more
  const auto place = std::ranges::find(closed, drawn);
  if (place == closed.end()) return {};
  // With eight closed and the third drawn there are 16 + 3 = 19 steps.
  const int count = static_cast<int>(closed.size()), steps = 2 * count + static_cast<int>(place - closed.begin()) + 1;
  const double growth = 0.05 * count - 0.12;
  std::vector<LightStep> plan;
  for (int step = 1; step <= steps; ++step) {
    // Rises from 1 to 5 over the last five steps.
    const int slower = std::max(1, kLast + step - steps);
    const double updates = std::min(kLongest, growth * slower * slower * slower + kPace * slower);
    plan.push_back({.cell = closed[static_cast<size_t>((step - 1) % count)], .updates = std::max(1, static_cast<int>(updates))});
  }
  return plan;
}

std::vector<LightStep> lightOverFrames(int from, int to) {
  constexpr int kFrames = 16, kLeast = 12;
  // From 14 to 3 it is 5 steps over the end; being under 12, a round is added: 21.
  int steps = to > from ? to - from : to + kFrames - from;
  if (steps < kLeast) steps += kFrames;
  const int fast = steps * 6 / 10, middle = (steps + 4) / 5;
  std::vector<LightStep> plan;
  for (int made = 0; made < steps; ++made)
    plan.push_back({.cell = (from + made) % kFrames + 1, .updates = made == 0 ? 1 : made <= fast ? 2 : made <= fast + middle ? 4 : 8});
  return plan;
}
