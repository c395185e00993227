/*
 * Paints a plain colour under what Image draws; at opacity 0 the rectangle is left out.
 */
#include "engine/ui/panel.h"

#include "engine/draw/canvas.h"

Panel::Panel() {
  setAnchor({0, 0});
  setKeepsSize(true);
}

void Panel::setGround(Color color, int opacity) {
  // Clamped before the cast, as 256 would wrap round to 0.
  const auto kept = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
  if (ground == color && groundOpacity == kept) return;
  ground = color;
  groundOpacity = kept;
  redraw();
}

void Panel::draw(Canvas& canvas) {
  const Size own = size();
  if (groundOpacity) canvas.rectangle({0, 0, own.width, own.height}, ground, static_cast<float>(groundOpacity) / 255);
  Image::draw(canvas);
}
