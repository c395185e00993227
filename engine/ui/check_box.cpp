#include "engine/ui/check_box.h"

#include "engine/draw/canvas.h"
#include "engine/log.h"

CheckBox::CheckBox(std::string_view box, std::string_view tickPicture) : Image(box) {
  setTouchable(true);
  setTick(tickPicture);
}

void CheckBox::setTick(std::string_view name) {
  tick = name.empty() ? nullptr : pictures::find(name);
  redraw();
}

void CheckBox::setTicked(bool on) {
  if (ticked_ == on) return;
  ticked_ = on;
  redraw();
}

void CheckBox::onTick(std::function<void(bool)> call) { changed = std::make_shared<std::function<void(bool)>>(std::move(call)); }

void CheckBox::touched(Phase phase, const Finger& finger) {
  const NodePtr self = shared_from_this();
  if (phase == Phase::Ended) {
    setTicked(!ticked_);
    if (const std::shared_ptr call = changed) Errors::guarded("tick", [&] { (*call)(ticked_); });
  }
  Image::touched(phase, finger);
}

void CheckBox::draw(Canvas& canvas) {
  Image::draw(canvas);
  const Size own = size();
  if (ticked_ && tick) show(canvas, *tick, {0, 0, own.width, own.height});
}
