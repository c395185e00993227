#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/log.h"

namespace {

constexpr float kFriction = 3, kFrictionOutside = 40;      // how fast a glide loses its speed, and past an end
constexpr float kWayBack = 12;                             // how fast it returns from there
constexpr float kSlow = 20;                                // points a second: as good as standing
constexpr float kWheel = 90;                               // points for a step of the wheel
constexpr double kGrow = 0.2;                              // seconds until it is as high as what has come

struct Axis {
  float Point::* at;
  ScrollEvent low, high, bounceLow, bounceHigh;
};
constexpr Axis kAxes[] = {{&Point::x, ScrollEvent::AtLeft, ScrollEvent::AtRight, ScrollEvent::BounceLeft, ScrollEvent::BounceRight},
                          {&Point::y, ScrollEvent::AtTop, ScrollEvent::AtBottom, ScrollEvent::BounceTop, ScrollEvent::BounceBottom}};

}  // namespace

ScrollView::ScrollView(Scroll direction) : way(direction) {
  setTouchable(true);
  setClip(true);
  const NodePtr content = make();
  content->setSlot({.x = Side::Fill, .y = Side::Fill});    // its size is decided here, whatever its arrangement would take
  add(content);
}

Node& ScrollView::inside() const { return children().empty() ? Node::inside() : *children().front(); }

void ScrollView::setWay(Scroll direction) {
  if (way == direction) return;
  way = direction;
  needLayout();
}

void ScrollView::setContentSize(Size size) {
  if (asked == size) return;
  asked = size;
  needLayout();
}

void ScrollView::setMost(float height) {
  if (most_ == height) return;
  most_ = height;
  needLayout();
}

void ScrollView::arrange() {
  Node& content = inside();
  Size view = size();
  Size whole = asked;
  if (content.arrangement().flow != Flow::Free) {
    if (way == Scroll::Upright) content.setSize({view.width, content.size().height});   // what wraps is as high as its width lets it be
    content.layOut();
    whole = content.needed();
    if (way == Scroll::Upright) whole.width = view.width;
    if (way == Scroll::Sideways) whole.height = view.height;
  }
  if (content.arrangement().flow == Flow::Free && way == Scroll::Upright) whole.height = std::max(whole.height, longestPage());
  if (most_ > 0) {
    view.height = grown(std::min(whole.height, most_));
    setSize(view);
  }
  content.setSize({std::max(whole.width, view.width), std::max(whole.height, view.height)});
  put(motion.kind == Motion::Rest ? within(motion.at) : motion.at);
}

// Of the columns and grids that fill it: they may need more than the view has.
float ScrollView::longestPage() {
  Node& content = inside();
  const auto fills = [](const NodePtr& page) {
    return page->visible() && page->arrangement().flow != Flow::Free && !page->slot().apart && page->slot().y == Side::Fill;
  };
  if (std::ranges::none_of(content.children(), fills)) return 0;
  content.setSize({size().width, content.size().height});  // what wraps is as high as its width lets it be
  content.layOut();
  float longest = 0;
  for (const NodePtr& page : content.children())
    if (fills(page)) longest = std::max(longest, page->needed().height + page->slot().margin.top + page->slot().margin.bottom);
  return longest;
}

float ScrollView::grown(float height) {
  const uint64_t update = NodeActions::round;
  if (std::exchange(growth.seen, update) != update) growth.last = size().height;
  if (!growth.opened) growth.opened = update;
  const bool atOnce = !running() || update == growth.opened || height <= growth.last;
  if (growth.to != height || atOnce) {
    growth.from = atOnce ? height : growth.last;
    growth.to = height;
    growth.elapsed = 0;
  }
  if (grows()) rouse();
  return std::lerp(growth.from, growth.to, ease::cubicOut(static_cast<float>(std::min(1.0, growth.elapsed / kGrow))));
}

bool ScrollView::grows() const { return growth.from != growth.to && growth.elapsed < kGrow; }

Point ScrollView::room() const {
  const Size view = size(), whole = contentSize();
  return {way == Scroll::Upright ? 0 : whole.width - view.width, way == Scroll::Sideways ? 0 : whole.height - view.height};
}

Point ScrollView::within(Point at) const {
  const Point most = room();
  return {std::clamp(at.x, 0.0f, most.x), std::clamp(at.y, 0.0f, most.y)};
}

Point ScrollView::percent() const {
  const Point most = room();
  return {most.x > 0 ? motion.at.x / most.x * 100 : 0, most.y > 0 ? motion.at.y / most.y * 100 : 100};
}

Point ScrollView::place(Point percent) const { return within({room().x * percent.x / 100, room().y * percent.y / 100}); }

Point ScrollView::pulledOut() const {
  const Point most = room();
  return {motion.at.x - std::clamp(motion.at.x, 0.0f, most.x), motion.at.y - std::clamp(motion.at.y, 0.0f, most.y)};
}

void ScrollView::put(Point at) {
  motion.at = at;
  inside().setPosition({-at.x, size().height - contentSize().height + at.y});
}

void ScrollView::jumpTo(Point percent) {
  start(Motion::Rest);
  put(place(percent));
}

void ScrollView::scrollTo(Point percent, double seconds, Easing easing) {
  motion.from = motion.at;
  motion.to = percent;
  motion.elapsed = 0;
  motion.length = seconds;
  motion.easing = easing;
  start(Motion::Run);
}

void ScrollView::start(Motion::Kind kind) {
  motion.kind = kind;
  motion.gripped = false;
  rouse();
}

void ScrollView::rouse() { wantUpdates(motion.kind != Motion::Rest || grows() || (rows_ && !rows_->complete())); }

void ScrollView::setRows(Rows::Source source) {
  if (!source.make) {
    if (const std::shared_ptr old = std::exchange(rows_, nullptr)) old->end();
    return rouse();
  }
  const auto made = std::make_shared<Rows>(inside(), std::move(source), sight(), rows_.get());
  rows_ = made;
  made->begin(sight());
  rouse();
}

Rect ScrollView::sight() const {
  const Size view = size();
  return {motion.at.x, contentSize().height - motion.at.y - view.height, view.width, view.height};
}

bool ScrollView::shows(const Node& child) const { return Rows::inSight(child, sight()); }

void ScrollView::update(double seconds) {
  move(seconds);
  if (grows()) {
    growth.elapsed += seconds;
    needLayout();
    rouse();
  }
  const std::shared_ptr rows = rows_;                      // drawing one may bring others
  if (!rows || rows->complete()) return;
  const Rect now = sight();
  if (std::exchange(seen, now) == now) return;
  rows->see(now);
  rouse();
}

void ScrollView::move(double seconds) {
  const float time = static_cast<float>(seconds);
  if (motion.kind == Motion::Run) {
    motion.elapsed += seconds;
    const bool ended = motion.elapsed >= motion.length;
    const float part = ended ? 1 : motion.easing(static_cast<float>(motion.elapsed / motion.length));
    const Point to = place(motion.to);                     // rows may have come meanwhile
    if (ended) start(Motion::Rest);
    put(within({std::lerp(motion.from.x, to.x, part), std::lerp(motion.from.y, to.y, part)}));
  }
  if (motion.kind != Motion::Glide) return;
  const Point out = pulledOut();
  Point back;                                              // what is left of the way back after this update
  for (const Axis& axis : kAxes) {
    const float over = out.*axis.at;
    motion.speed.*axis.at *= std::exp(-(over == 0 ? kFriction : kFrictionOutside) * time);
    back.*axis.at = std::abs(over) < 0.5f ? 0 : over * std::exp(-kWayBack * time);
  }
  if (out == Point{})
    follow(motion.at + motion.speed * time);
  else
    put(within(motion.at) + back + motion.speed * time);
  if (motion.kind == Motion::Glide && std::hypot(motion.speed.x, motion.speed.y) < kSlow && pulledOut() == Point{}) start(Motion::Rest);
}

void ScrollView::entered() { growth.opened.reset(); }

void ScrollView::left() {                                  // it comes back in order
  start(Motion::Rest);
  put(within(motion.at));
}

float ScrollView::pulled(const Finger& finger) const {
  const Point most = room(), by = finger.at - finger.start;
  if (!touchable() || (!bounces && most == Point{})) return -1;
  return std::max(way == Scroll::Upright ? 0 : std::abs(by.x), way == Scroll::Sideways ? 0 : std::abs(by.y));
}

void ScrollView::pull(Phase phase, const Finger& finger) {
  const auto held = [&](Point at) { return Point{motion.at.x + toLocal(at).x, motion.at.y - toLocal(at).y}; };
  if (phase == Phase::Began) {
    start(Motion::Held);
    motion.grip = held(finger.at);
    motion.gripped = true;
  } else if (phase == Phase::Moved) {
    if (!motion.gripped) {                                 // code has scrolled since
      start(Motion::Held);
      motion.grip = held(finger.at - finger.step);
      motion.gripped = true;
    }
    const Point from = motion.at, here = toLocal(finger.at);
    const Point to{way == Scroll::Upright ? from.x : motion.grip.x - here.x, way == Scroll::Sideways ? from.y : motion.grip.y + here.y};
    follow(to);
  } else if (motion.kind == Motion::Held) {
    const Point out = pulledOut();
    const Point thrown = phase == Phase::Ended ? toLocal(finger.speed) - toLocal({}) : Point{};
    start(Motion::Glide);
    motion.speed = {way == Scroll::Upright ? 0 : -thrown.x, way == Scroll::Sideways ? 0 : thrown.y};
    for (const Axis& axis : kAxes) {
      if (out.*axis.at == 0) continue;
      motion.speed.*axis.at = 0;
      if (phase == Phase::Ended) tell(out.*axis.at < 0 ? axis.bounceLow : axis.bounceHigh);
    }
  }
}

bool ScrollView::wheel(float steps, bool sideways) {
  const Point most = room();
  if (!touchable() || (sideways ? most.x : most.y) <= 0) return false;
  start(Motion::Rest);
  const float by = -steps * kWheel;
  follow(within(motion.at + (sideways ? Point{by, 0} : Point{0, by})));
  return true;
}

void ScrollView::follow(Point to) {
  if (!bounces) to = within(to);
  const Point before = motion.at, most = room();
  if (before == to) return;
  put(to);
  tell(ScrollEvent::Scrolling);
  for (const Axis& axis : kAxes) {
    const float was = before.*axis.at, is = to.*axis.at, end = most.*axis.at;
    if (was > 0 && is <= 0) tell(axis.low);
    if (was < end && is >= end) tell(axis.high);
  }
}

void ScrollView::onScroll(std::function<void(ScrollEvent)> call) {
  scrolled = call ? std::make_shared<std::function<void(ScrollEvent)>>(std::move(call)) : nullptr;
}

void ScrollView::tell(ScrollEvent event) {
  if (const std::shared_ptr call = scrolled) Errors::guarded("scroll", [&] { (*call)(event); });
}
