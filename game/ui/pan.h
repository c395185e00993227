#pragma once
#include <functional>

#include "game/ui/widget.h"

// One finger that moves a map, which follows it from the start. It was a tap unless its path along one axis is longer than the limit.
struct Pan {
  float limit = 20;                                        // points
  std::function<void(Point by)> moved{};
  std::function<void(Point at)> tapped{};                  // in points of the widget
  std::function<bool(Point at)> began{};                   // whether it takes the finger; without it always
  std::function<void(Point speed)> ended{};                // for a glide, in points a second; comes before tapped
  std::function<void()> cancelled{};                       // the finger was taken away, in place of ended
};
void onPan(const Widget&, Pan);
