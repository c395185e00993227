#include "engine/fit.h"

#include <cmath>

ScreenFit fitScreen(Size frame) {
  constexpr float kWidth = 750, kUsual = 1334, kTall = 1502;
  if (frame.width <= 0 || frame.height <= 0) frame = {kWidth, kUsual};
  const double ratio = static_cast<double>(frame.height) / frame.width;
  ScreenFit fit;
  fit.frame = frame;
  if (ratio <= 1334.0 / 750) {
    fit.scene = {kWidth, kUsual};
    fit.scale = frame.height / kUsual;
  } else {
    fit.scene = {kWidth, ratio <= 1502.0 / 750 ? static_cast<float>(std::ceil(ratio * 750)) : kTall};
    fit.scale = frame.width / kWidth;
  }
  fit.visible = {frame.width / fit.scale, frame.height / fit.scale};
  if (ratio <= 1334.0 / 750) fit.offset.x = (fit.visible.width - kWidth) / 2;
  if (ratio > 1502.0 / 750) fit.offset.y = (fit.visible.height - kTall) / 2;
  return fit;
}
