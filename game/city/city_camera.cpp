#include "game/city/city_camera.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/action.h"
#include "engine/host/system.h"
#include "game/config/screen.h"
#include "game/ui/pan.h"

namespace {

constexpr float kMaxZoom = 1.35f, kMinZoom = 0.58f, kRoomBelow = 100;
constexpr double kGlide = 0.5, kSnap = 0.5, kWheel = 0.2;

Point middle() {                                           // of the window
  const Size window = WIN_SIZE();
  return {window.width / 2, window.height / 2};
}

float minZoom() {                                          // a tall window needs a larger map to be filled
  const Size window = WIN_SIZE();
  return window.height / window.width > DEFAULT_SCRENN_SIZE_RATE ? window.height * kMinZoom / CANVAS_HEIGHT : kMinZoom;
}

// Where the zoom settles on the small screens of Android; the scale itself where it may stay.
float snapped(float scale) {
  constexpr float kLevels[] = {0.7f, 1, 1.5f};
  const auto nearer = [&](float best, float level) { return std::abs(level - scale) <= std::abs(best - scale) ? level : best; };
  return std::accumulate(std::begin(kLevels), std::end(kLevels), kLevels[0], nearer);
}

}  // namespace

CityCamera::CityCamera(const Widget& theMap, Fn touched, std::function<void(Point)> tapped) : map(theMap.node()) {
  onPan(theMap, {.moved =
                     [this](Point by) {
                       if (!pinch) moveTo(map->position() + by);
                     },
                 .tapped =
                     [this, tapped = std::move(tapped)](Point at) {
                       if (!zoomed) tapped(at);
                     },
                 .began =
                     [this, touched = std::move(touched)](Point) {
                       touched();
                       stop();
                       zoomed = false;
                       return held = true;
                     },
                 .ended =
                     [this](Point speed) {
                       held = false;
                       if (!zoomed) glide(speed);
                     }});
  TouchListener listener;
  listener.together = [this](const auto&, const std::vector<Finger>& down) { fingers(down); };
  map->listen(std::move(listener));
}

void CityCamera::onShow(Point place) {
  stop();
  pinch.reset();
  zoom(map->scale().x, middle() - place);
}

void CityCamera::stop() {
  map->stopActions();
  goal.reset();
  if (const Fn arrived = std::exchange(onArrival, {})) arrived();
}

void CityCamera::gotoPosition(Point onMap, double seconds, Fn arrived) {
  constexpr float kNear = 30, kBelow = 90;                 // messages rise from the middle line upwards, and he is to see the place
  const Point to = middle() - Point{0, kBelow} - onMap * map->scale().x, way = to - map->position();
  stop();
  onArrival = std::move(arrived);
  if (std::hypot(way.x, way.y) < kNear) return stop();
  map->run(sequence(::moveTo(seconds, within(to), ease::cubicOut), call([this] { stop(); })));
}

Point CityCamera::within(Point to) const {
  const Size window = WIN_SIZE(), size = map->size();
  const float scale = map->scale().x;
  return {std::min(std::max(to.x, window.width - size.width * scale), 0.0f),
          std::min(std::max(to.y, window.height - size.height * scale), kRoomBelow)};
}

Point CityCamera::centre() const { return (middle() - map->position()) * (1 / map->scale().x); }

void CityCamera::zoom(float scale, Point centre) {
  map->setScale(scale);
  moveTo(middle() - centre * scale);
}

void CityCamera::glide(Point speed) {
  if (speed == Point{}) return;
  map->run(eachUpdate([=, this, passed = 0.0](Node&, double seconds) mutable {
    passed += seconds;
    if (passed >= kGlide) return false;
    moveTo(map->position() + speed * static_cast<float>((1 - passed / kGlide) * seconds));
    return true;
  }));
}

// Two fingers zoom when the map has one of them; those of the wheel have numbers below 0.
void CityCamera::fingers(const std::vector<Finger>& down) {
  if (down.size() == 2 && (held || down[0].id < 0)) {
    const Point way = down[1].at - down[0].at;
    return pinchTo(std::hypot(way.x, way.y), down[0].id < 0);
  }
  if (down.size() >= 2) return;
  pinch.reset();
  if (!down.empty()) return;
  held = false;
  if (unsettled && machine().kind == "android") zoomTo(snapped(map->scale().x), kSnap);
}

void CityCamera::pinchTo(float apart, bool byWheel) {
  constexpr float kInWay = 400, kOutWay = kInWay * (kMaxZoom - 1) / (1 - kMinZoom);
  if (!pinch) {
    const float from = goal.value_or(map->scale().x);      // steps of the wheel add up
    stop();
    zoomed = true;
    pinch = {apart, from, centre()};
    return;
  }
  const float way = apart < pinch->apart || pinch->scale < 1 ? kOutWay : kInWay;
  const float scale = std::clamp((apart - pinch->apart) / way + pinch->scale, minZoom(), kMaxZoom);
  if (byWheel) return zoomTo(scale, kWheel);
  zoom(scale, pinch->centre);
  unsettled = true;
}

void CityCamera::zoomTo(float scale, double seconds) {
  const auto step = [this, middle = centre()](Node&, double now) { zoom(static_cast<float>(now), middle); };
  stop();
  goal = scale;
  map->run(sequence(tween(seconds, map->scale().x, scale, step, ease::cubicOut), call([this] {
                      goal.reset();
                      unsettled = false;
                    })));
}
