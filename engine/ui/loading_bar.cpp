/*
 * Draws the trough first, then the picture over the share of the groove that the percentage fills.
 * Setters only store a value and ask for a redraw; groove() and filled() work out their boxes at
 * each call.
 */
#include "engine/ui/loading_bar.h"

#include "engine/draw/canvas.h"

LoadingBar::LoadingBar(std::string_view picture) : Image(picture) {}

void LoadingBar::setTrough(std::string_view name) {
  trough = name.empty() ? nullptr : pictures::find(name);
  redraw();
}

void LoadingBar::setRim(float points) {
  if (rim == points) return;
  rim = points;
  redraw();
}

void LoadingBar::setPercent(double percent) {
  const double kept = percent > 0 ? std::min(percent, 100.0) : 0;   // what is no number is 0 as well
  if (percent_ == kept) return;
  percent_ = kept;
  redraw();
}

Rect LoadingBar::groove() const {
  const Size own = size();
  return {rim, rim, std::max(own.width - 2 * rim, 0.f), std::max(own.height - 2 * rim, 0.f)};
}

Rect LoadingBar::filled() const {
  Rect box = groove();
  box.width *= static_cast<float>(percent_ / 100);
  return box;
}

void LoadingBar::draw(Canvas& canvas) {
  const Rect whole = groove(), box = filled();
  if (trough) show(canvas, *trough, {whole.x - rim, whole.y - rim, whole.width + 2 * rim, whole.height + 2 * rim});
  if (!picture() || box.width <= 0) return;
  if (stretches(*picture())) {
    canvas.pushClip(box);                                  // a very short one shows its left end alone
    // Never narrower than high, so the patch isn't squeezed; the clip cuts it to the real length.
    show(canvas, *picture(), {box.x, box.y, std::max(box.width, box.height), box.height});
    canvas.popClip();
    return;
  }
  const Size natural = picture()->size();
  // At 25 percent a picture 200 wide gives its left 50. whole.width isn't 0 here, as box.width is
  // above 0.
  canvas.part(*picture(), box, {0, 0, natural.width * box.width / whole.width, natural.height});
}
