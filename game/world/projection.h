#pragma once
#include "engine/basics.h"
#include "game/config/spot.h"

// The fields of the world as diamonds on the screen: x grows to the lower right, y to the upper right, whole numbers are the middles of fields.
// The map, the small map and the map of an area differ only by these numbers.
struct Projection {
  double stepX = 136, stepY = 68;                          // points for a step along x + y, and along y - x
  Point origin{};                                          // on the screen, where ...
  Point centre{};                                          // ... this place of the world lies

  constexpr Point toScreen(Point spot) const {
    const double x = static_cast<double>(spot.x) - centre.x, y = static_cast<double>(spot.y) - centre.y;
    return {static_cast<float>(stepX * (x + y) + origin.x), static_cast<float>(stepY * (y - x) + origin.y)};
  }
  constexpr Point toMap(Point onScreen) const { return centre + along(onScreen - origin); }
  constexpr Point along(Point way) const {                 // a movement on the screen, in fields
    const double sum = way.x / stepX, difference = way.y / stepY;
    return {static_cast<float>((sum - difference) / 2), static_cast<float>((sum + difference) / 2)};
  }
};
inline Point middleOf(Spot spot) { return {static_cast<float>(spot.x), static_cast<float>(spot.y)}; }
inline constexpr Projection kPlane{};                      // the plane on which everything of the map stands
