#include "game/ui/touch.h"

#include "engine/action.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/hold.h"

namespace {

void handle(const Widget& widget, std::function<void(Phase, const Finger&)> call) {
  const auto control = widget.touchArea();
  if (!control) return;
  control->setTouchable(true);
  control->onTouch(std::move(call));
}

bool over(Phase phase) { return phase == Phase::Ended || phase == Phase::Cancelled; }

bool painted(const Image& image, Point at) {
  const PicturePtr& picture = image.picture();
  const Size shown = image.size();
  if (!picture || !Rect{0, 0, shown.width, shown.height}.contains(at)) return false;
  const Size own = picture->size();
  const auto x = static_cast<int>(at.x / shown.width * own.width), y = static_cast<int>((1 - at.y / shown.height) * own.height);
  return pictures::alphaAt(picture->name(), x, y) > 0;
}

}  // namespace

void onPress(const Widget& widget, Fn tapped, Fn held, double seconds) {
  const auto waits = std::make_shared<ActionId>();
  handle(widget, [=](Phase phase, const Finger&) {
    const NodePtr node = widget.node();
    if (phase == Phase::Began)
      *waits = node->after(seconds, [=] {
        *waits = 0;
        held();
      });
    if (!over(phase)) return;
    const ActionId waited = std::exchange(*waits, 0);
    node->stop(waited);
    if (waited && phase == Phase::Ended) tapped();
  });
}

void onHold(const Widget& widget, Fn step, double shrink, Fn end) {
  constexpr double kFirst = 1, kShortest = 0.05, kRounding = 1e-9;
  struct Holding {
    ActionId repeats = 0;
    Hold others;
  };
  const auto holding = std::make_shared<Holding>();
  handle(widget, [=](Phase phase, const Finger&) {
    const NodePtr node = widget.node();
    if (phase == Phase::Began) {
      const auto repeat = [=, left = kFirst, pause = kFirst](Node&, double seconds) mutable {
        for (left -= seconds; left <= kRounding; left += pause) {
          step();
          pause = std::max(kShortest, pause * shrink);
        }
        return true;
      };
      *holding = {node->run(eachUpdate(repeat)), holdTouches({}, ZORDER::MESSAGE)};
      step();
    }
    if (!over(phase)) return;
    node->stop(holding->repeats);
    *holding = {};
    if (end) end();
  });
}

void onPull(const Widget& list, Fn above, Fn below, float far) {
  const auto view = list.as<ScrollView>();
  if (!view) return;
  view->onScroll([list, far, above = std::move(above), below = std::move(below)](ScrollEvent event) {
    const float out = list.as<ScrollView>()->pulledOut().y;
    if (event == ScrollEvent::BounceTop && out < -far && above) above();
    if (event == ScrollEvent::BounceBottom && out > far && below) below();
  });
}

void onTapOfPicture(const Widget& widget, Fn call) {
  constexpr float kDrag = 5;                               // points in one step
  const auto image = widget.as<Image>();
  if (!image) return;
  const auto dragged = std::make_shared<bool>();
  image->listen({.began =
                     [=, image = image.get()](const Finger& finger) {
                       *dragged = false;
                       return painted(*image, image->toLocal(finger.at));
                     },
                 .moved = [=](const Finger& finger) { *dragged |= std::abs(finger.step.x) + std::abs(finger.step.y) > kDrag; },
                 .ended =
                     [=, call = std::move(call)](const Finger&) {
                       if (!*dragged) call();
                     }});
}
