#include "engine/ui/image.h"

#include "engine/draw/canvas.h"

Image::Image(std::string_view name) {
  setAnchor({0.5f, 0.5f});
  setPicture(name);
}

void Image::setPicture(std::string_view name) { setPicture(name.empty() ? nullptr : pictures::find(name)); }

void Image::setPicture(PicturePtr picture) {
  if (picture_ == picture) return;
  picture_ = std::move(picture);
  if (picture_ && !keepsSize) setSize(picture_->size());
  redraw();
}

void Image::setCentre(const Rect& box) {
  if (centre == box) return;
  centre = box;
  redraw();
}

void Image::setMirrored(bool sideways, bool upright) {
  if (mirroredX == sideways && mirroredY == upright) return;
  mirroredX = sideways;
  mirroredY = upright;
  redraw();
}

void Image::setShade(Shade next) {
  if (shade == next) return;
  shade = next;
  redraw();
}

void Image::draw(Canvas& canvas) {
  const Size own = size();
  if (picture_) show(canvas, *picture_, {0, 0, own.width, own.height});
}

void Image::show(Canvas& canvas, const Picture& shown, const Rect& box) const {
  const Affine upright = canvas.at;
  if (mirroredX || mirroredY) {
    const float x = mirroredX ? -1 : 1, y = mirroredY ? -1 : 1;
    canvas.at = upright * Affine{x, 0, 0, y, (1 - x) * (box.x + box.width / 2), (1 - y) * (box.y + box.height / 2)};
  }
  if (shade != Shade::None) showShade(canvas, shown, box);
  stretch(canvas, shown, box);
  canvas.at = upright;
}

void Image::stretch(Canvas& canvas, const Picture& shown, const Rect& box) const {
  if (stretches(shown))
    canvas.ninePatch(shown, box, centre.width > 0 ? centre : shown.centre());
  else
    canvas.picture(shown, box);
}

void Image::showShade(Canvas& canvas, const Picture& shown, const Rect& box) const {   // the same picture in black, moved aside
  constexpr Point kBelow[] = {{4, -4}}, kAround[] = {{-2, 0}, {2, 0}, {0, -2}, {0, 2}, {-1.4f, -1.4f}, {1.4f, 1.4f}, {-1.4f, 1.4f}, {1.4f, -1.4f}};
  const Tint tint = canvas.tint;
  canvas.tint = {0, 0, 0, tint.alpha * (shade == Shade::Shadow ? 0.5f : 1)};
  for (const Point by : shade == Shade::Shadow ? std::span<const Point>(kBelow) : std::span<const Point>(kAround))
    stretch(canvas, shown, {box.x + by.x, box.y + by.y, box.width, box.height});
  canvas.tint = tint;
}
