#include "engine/fit.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float kWidth = 750, kUsual = 1334, kTall = 1502;
}

ScreenFit fitScreen(Size frame) {
  if (frame.width <= 0 || frame.height <= 0) frame = {kWidth, kUsual};
  const double ratio = static_cast<double>(frame.height) / frame.width;
  return fitScreen(frame, {kWidth, std::clamp(static_cast<float>(std::ceil(ratio * 750)), kUsual, kTall)});
}

ScreenFit fitScreen(Size frame, Size scene) {
  ScreenFit fit;
  fit.frame = frame;
  fit.scene = scene;
  const bool roundedUp = scene.height > kUsual && scene.height < kTall;
  fit.scale = std::min(frame.width / scene.width, frame.height / (scene.height - (roundedUp ? 1 : 0)));
  fit.visible = {frame.width / fit.scale, frame.height / fit.scale};
  fit.offset = {(fit.visible.width - scene.width) / 2, (fit.visible.height - scene.height) / 2};
  fit.filled = {0, 0, fit.visible.width, fit.visible.height};
  if (scene.height > kUsual) {
    fit.filled.x = fit.offset.x;
    fit.filled.width = scene.width;
  }
  if (scene.height < kTall) {
    fit.filled.y = fit.offset.y;
    fit.filled.height = scene.height;
  }
  return fit;
}

std::vector<Rect> ScreenFit::bars() const {
  constexpr float kLeast = 0.5f;                           // pixels; less is only rounding
  const float right = filled.x + filled.width, top = filled.y + filled.height;
  std::vector<Rect> all{{0, 0, filled.x, visible.height},
                        {right, 0, visible.width - right, visible.height},
                        {0, 0, visible.width, filled.y},
                        {0, top, visible.width, visible.height - top}};
  std::erase_if(all, [this](const Rect& bar) { return bar.width * scale < kLeast || bar.height * scale < kLeast; });
  return all;
}

Size startSize(Size wanted, Size room) {
  const float scale = std::min({1.f, room.width / wanted.width, room.height / wanted.height});
  const float width = std::floor(wanted.width * scale);
  return {width, std::floor(width * wanted.height / wanted.width)};    // a pixel more, and it would get the scene of a tall device
}
