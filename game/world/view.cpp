#include "game/world/view.h"

#include <algorithm>
#include <cmath>

#include "engine/action.h"
#include "game/config/screen.h"
#include "game/ui/pan.h"
#include "game/world/projection.h"

namespace {

constexpr float kFirst = 1, kLast = 500, kEdge = 49.5f;    // kEdge: of an area, from its middle
constexpr float kFastest = 9;                              // fields a second
constexpr double kGlide = 1.2, kApproach = 0.5;            // seconds

Point clamped(Point place, float low, float high) { return {std::clamp(place.x, low, high), std::clamp(place.y, low, high)}; }

}  // namespace

float areaMiddle(float coordinate) { return (std::ceil(coordinate / 100) - 1) * 100 + 50.5f; }

WorldView::WorldView(const Widget& thePlane, const Widget& touch, Ears ears) : plane(thePlane.node()), moved(std::move(ears.moved)) {
  const auto mayTap = std::make_shared<bool>();
  onPan(touch, {.moved = [this](Point by) { moveBy(kPlane.along(by) * -1); },
                .tapped =
                    [this, mayTap, tapped = std::move(ears.tapped), node = touch.node().get()](Point at) {
                      fling.reset();
                      if (*mayTap) tapped(kPlane.toMap(plane->toLocal(node->toWorld(at))));
                    },
                .began =
                    [this, mayTap, touched = std::move(ears.touched)](Point) {
                      *mayTap = !fling;                    // a finger that only halts it
                      stop();
                      touched();
                      return true;
                    },
                .ended =
                    [this](Point speed) {
                      fling = Fling{clamped(kPlane.along(speed) * -1, -kFastest, kFastest)};
                      backIntoArea();
                      goOn();
                    }});
}

void WorldView::jump(Point to) {
  stop();
  centre_ = clamped(to, kFirst, kLast);
  moveBy({});
}

void WorldView::moveBy(Point fields) {
  const Size window = WIN_SIZE();
  centre_ = clamped(centre_ + fields, kFirst, kLast);
  plane->setPosition(Point{window.width / 2, window.height / 2} - kPlane.toScreen(centre_));
  moved();
}

void WorldView::scrollTo(Point place) {
  const auto inside = [](float to, float from) { return std::abs(to - areaMiddle(from)) <= kEdge; };
  if (!inside(place.x, centre_.x) || !inside(place.y, centre_.y)) return;
  goal = {place.x, place.y};
  goOn();
}

void WorldView::backIntoArea() {
  constexpr float kInside = 49;
  const bool wasOnItsWay = static_cast<bool>(goal);
  const auto check = [&](float at, std::optional<float>& to) {
    const float middle = areaMiddle(at);
    if (std::abs(at - middle) >= kEdge)
      to = middle + std::copysign(kInside, at - middle);
    else if (!wasOnItsWay)
      to.reset();
  };
  check(centre_.x, goal.x);
  check(centre_.y, goal.y);
}

void WorldView::goOn() {
  if (std::exchange(moving, true)) return;
  plane->run(eachUpdate([this](Node&, double seconds) { return moving = step(seconds); }));
}

bool WorldView::step(double seconds) {
  constexpr float kThere = 0.05f;
  Point by;
  if (fling) {
    fling->seconds += seconds;
    if (fling->seconds < kGlide)
      by = fling->speed * static_cast<float>(seconds * (1 - fling->seconds / kGlide));
    else {
      fling.reset();
      backIntoArea();
    }
  }
  const auto approach = [&](float at, std::optional<float>& to, float& way, float Point::* axis) {
    if (!to) return;
    way = (*to - at) * static_cast<float>(std::min(1.0, seconds / kApproach));
    if (fling && std::abs(*to - at) > kThere) fling->speed.*axis = 0;
  };
  approach(centre_.x, goal.x, by.x, &Point::x);
  approach(centre_.y, goal.y, by.y, &Point::y);
  if (by != Point{}) moveBy(by);
  const auto near = [&](float at, const std::optional<float>& to) { return !to || std::abs(*to - at) <= kThere; };
  if (goal && near(centre_.x, goal.x) && near(centre_.y, goal.y)) goal = {};
  return fling || goal;
}
