#include "engine/ui/button.h"

#include "engine/draw/canvas.h"

namespace {
constexpr float kMargin = 0.1f;                           // beside the title, of the width: letters keep off the frame
}

Button::Button(std::string_view picture, std::string_view title) : Image(picture), title_(make<Label>(title)) {
  setTouchable(true);
  title_->setAlign(Align::Middle);
  title_->setFit(Fit::Shrink);
}

Button::Button(const Button& other)
    : Image(other), pressed(other.pressed), dim(other.dim), title_(std::static_pointer_cast<Label>(other.title_->copy())), enabled_(other.enabled_) {}

void Button::setPressedPicture(std::string_view name) { pressed = name.empty() ? nullptr : pictures::find(name); }

void Button::setDimPicture(std::string_view name) {
  dim = name.empty() ? nullptr : pictures::find(name);
  redraw();
}

const Label& Button::caption() const {
  title_->setSize({size().width * (1 - 2 * kMargin), size().height});
  return *title_;
}

void Button::setTitle(std::string_view text) {
  if (title_->text() == text) return;
  title_->setText(text);
  redraw();
}

void Button::setTitleStyle(const TextStyle& style) {
  if (title_->style() == style) return;
  title_->setStyle(style);
  redraw();
}

void Button::setEnabled(bool on) {
  if (enabled_ == on) return;
  enabled_ = on;
  redraw();
  if (finger && !on) touched(Phase::Cancelled, Finger(*finger));
}

void Button::touched(Phase phase, const Finger& now) {
  const bool begins = phase == Phase::Began;
  if (begins ? !enabled_ : !finger) return;                // what came before it was switched off is over
  if (begins || phase == Phase::Moved)
    finger = now;
  else
    finger.reset();
  redraw();
  Image::touched(phase, now);
}

void Button::draw(Canvas& canvas) {
  const Size own = size();
  const bool dull = !enabled_, down = finger && covers(finger->at);
  const Picture* shown = dull && dim ? dim.get() : down && pressed ? pressed.get() : picture().get();
  if (dull && !dim) canvas.grey = true;
  if (down && !pressed) {
    canvas.tint.red *= 0.8f;
    canvas.tint.green *= 0.8f;
    canvas.tint.blue *= 0.8f;
  }
  if (shown) show(canvas, *shown, {0, 0, own.width, own.height});
  if (title_->text().empty()) return;
  if (dull) canvas.tint.alpha *= 0.6f;
  caption();
  title_->setPosition({own.width * kMargin, down ? -2.f : 0.f});
  title_->paintTree(canvas, Affine(canvas.at), Tint(canvas.tint));
}
