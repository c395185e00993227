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
  if (stretches(shown))
    canvas.ninePatch(shown, box, centre.width > 0 ? centre : shown.centre());
  else
    canvas.picture(shown, box);
  canvas.at = upright;
}
