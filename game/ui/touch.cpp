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

// While a finger stays: beat(0) at its touch, beat(1) after the first time, then again after each pause, which shrinks.
struct Beats {
  double first = 1, pause = 1, shrink = 1;                 // seconds; each pause is the one before it times shrink
  bool alone = true;                                       // nothing else takes touches meanwhile
};
void onBeats(const Widget& widget, const Beats& beats, std::function<void(int count)> beat, std::function<void(Phase, int count)> end) {
  constexpr double kShortest = 0.05, kRounding = 1e-9;
  struct Holding {
    ActionId repeats = 0;
    Hold others{};
    int count = 0;
  };
  const auto holding = std::make_shared<Holding>();
  handle(widget, [=, beat = std::move(beat), end = std::move(end)](Phase phase, const Finger&) {
    const NodePtr node = widget.node();
    if (phase == Phase::Began) {
      const auto repeat = [=, left = beats.first, pause = beats.pause](Node&, double seconds) mutable {
        for (left -= seconds; left <= kRounding; left += pause) {
          beat(++holding->count);
          pause = std::max(kShortest, pause * beats.shrink);
        }
        return true;
      };
      *holding = {node->run(eachUpdate(repeat)), beats.alone ? holdTouches({}, ZORDER::MESSAGE) : nullptr};
      beat(0);
    }
    if (!over(phase)) return;
    node->stop(holding->repeats);
    const int count = holding->count;
    *holding = {};
    end(phase, count);
  });
}

bool painted(const Image& image, Point at) {
  const PicturePtr& picture = image.picture();
  const Size shown = image.size();
  if (!picture || !Rect{0, 0, shown.width, shown.height}.contains(at)) return false;
  const Size own = picture->size();
  const auto x = static_cast<int>(at.x / shown.width * own.width), y = static_cast<int>((1 - at.y / shown.height) * own.height);
  return pictures::alphaAt(picture->name(), x, y) > 0;
}

}  // namespace

void onTapGrowing(const Widget& widget, const Widget& other, Fn tapped, SoundType sound) {
  constexpr float kLarger = 1.1f;
  const Point own = other.node() ? other.node()->scale() : Point{1, 1};
  handle(widget, [=, tapped = std::move(tapped)](Phase phase, const Finger& finger) {
    const bool grows = !over(phase) && widget.node()->covers(finger.at);
    if (phase == Phase::Began) SoundPlayer::play(sound);
    if (const NodePtr node = other.node()) node->setScale(grows ? own * kLarger : own);
    if (phase == Phase::Ended && tapped) tapped();
  });
}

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
  const auto ended = [end = std::move(end)](Phase, int) {
    if (end) end();
  };
  onBeats(widget, {.shrink = shrink}, [step = std::move(step)](int) { step(); }, ended);
}

void onTapOrHold(const Widget& widget, Fn tapped, Fn step, double shrink, Fn end) {
  const auto beat = [step = std::move(step)](int count) {
    if (count > 0) step();
  };
  onBeats(widget, {.shrink = shrink}, beat, [tapped = std::move(tapped), end = std::move(end)](Phase phase, int count) {
    if (phase == Phase::Ended && count == 0)
      tapped();
    else if (end)
      end();
  });
}

void onCount(const Widget& widget, double interval, std::function<void(int)> step, std::function<void(int)> end) {
  const auto beat = [step = std::move(step)](int count) {
    if (count > 0) step(count);
  };
  onBeats(widget, {.first = 0.5, .pause = interval, .alone = false}, beat, [end = std::move(end)](Phase, int count) {
    if (end) end(count);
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
