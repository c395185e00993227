/*
 * Holds a fractional rank in front and turns another rank's distance from it into a place, a size
 * and a drawing order on the ring.
 */
#include "game/cabinet/rank_ring.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Without ranks the inner max still gives an upper bound of 1, because std::clamp needs bounds
// that are in order.
void RankRing::show(double rank) { place = std::clamp<double>(rank, 1, std::max(1, last)); }

int RankRing::front() const { return static_cast<int>(std::lround(place)); }

RankRing::Look RankRing::look(int rank) const {
  constexpr double kRadius = 106.4178, kFlat = 13.0 / 15;  // a card behind stands 100 points to the side, and is smaller
  const double degrees = std::abs(angle(rank)), radians = angle(rank) * std::numbers::pi / 180;
  return {static_cast<float>(kRadius * std::sin(radians)), static_cast<float>(kFlat + (1 - kFlat) * std::cos(radians)),
          degrees <= 60    ? 3
          : degrees <= 120 ? 2
                           : 1};
}
