#include "game/ui/swipe.h"

#include "engine/action.h"
#include "engine/control.h"
#include "engine/director.h"

namespace {

constexpr float kStill = 10;                               // points that a finger moves while it taps

void slide(Node& row, float x, Fn then) {
  constexpr double kSeconds = 0.15;
  row.stopActions();
  row.run(sequence(moveTo(kSeconds, {x, row.position().y}, ease::cubicOut), call(std::move(then))));
}

}  // namespace

void onSwipe(const Widget& widget, const Widget& below, float far, Fn tapped) {
  const auto control = widget.touchArea();
  if (!control) return;
  struct Pull {
    float from = 0;
    bool sideways = false;
  };
  control->setTouchable(true);
  control->onTouch([row = control.get(), below, far, tapped = std::move(tapped), pull = std::make_shared<Pull>()](Phase phase, const Finger& finger) {
    const Point way = finger.at - finger.start;
    const bool still = std::max(std::abs(way.x), std::abs(way.y)) < kStill;
    if (phase == Phase::Began) *pull = {row->position().x};
    if (phase == Phase::Moved && !pull->sideways && !still && std::abs(way.x) > std::abs(way.y)) {
      pull->sideways = true;
      below.show();
      director().touches.keep(finger.id, *row);            // the list stays where it is
    }
    if (phase == Phase::Moved && pull->sideways) row->setPosition({std::clamp(pull->from + way.x, -far, 0.0f), row->position().y});
    if (phase != Phase::Ended && phase != Phase::Cancelled) return;
    const bool isOpen = row->position().x < -far * 0.4f;
    if (phase == Phase::Ended && still && !isOpen) return tapped();
    const bool staysOpen = isOpen && !still;
    slide(*row, staysOpen ? -far : 0, [below, staysOpen] { below.show(staysOpen); });
  });
}

void closeSwipe(const Widget& widget, const Widget& below) {
  below.hide();
  if (const NodePtr row = widget.node()) {
    row->stopActions();
    row->setPosition({0, row->position().y});
  }
}
