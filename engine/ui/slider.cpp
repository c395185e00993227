#include "engine/ui/slider.h"

#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/log.h"

Slider::Slider(std::string_view picture, std::string_view knobPicture) : LoadingBar(picture) {
  setTouchable(true);
  setKnob(knobPicture);
}

void Slider::setKnob(std::string_view name) {
  knob = name.empty() ? nullptr : pictures::find(name);
  redraw();
}

void Slider::setThickness(float points) {
  if (thickness == points) return;
  thickness = points;
  redraw();
}

void Slider::onSlide(std::function<void(double)> call) { slid = std::make_shared<std::function<void(double)>>(std::move(call)); }
void Slider::onRelease(Fn call) { released = std::make_shared<Fn>(std::move(call)); }

Rect Slider::groove() const {
  const Size own = size();
  const float side = knob ? knob->size().width / 2 : 0;    // the knob stays inside at both ends
  return {side, (own.height - thickness) / 2, std::max(own.width - 2 * side, 1.f), thickness};
}

void Slider::touched(Phase phase, const Finger& finger) {
  const NodePtr self = shared_from_this();
  if (phase == Phase::Began) director().touches.keep(finger.id, *this);   // a list around it stays where it is
  if (phase == Phase::Began || phase == Phase::Moved) {
    const Rect bar = groove();
    const double before = percent();
    setPercent(100 * (toLocal(finger.at).x - bar.x) / bar.width);
    if (const std::shared_ptr call = slid; call && percent() != before) Errors::guarded("slide", [&] { (*call)(percent()); });
  } else if (const std::shared_ptr call = released) {
    Errors::guarded("release", *call);
  }
  LoadingBar::touched(phase, finger);
}

void Slider::draw(Canvas& canvas) {
  LoadingBar::draw(canvas);
  if (!knob) return;
  const Size own = size(), natural = knob->size();
  const Rect bar = filled();
  canvas.picture(*knob, {bar.x + bar.width - natural.width / 2, (own.height - natural.height) / 2, natural.width, natural.height});
}
