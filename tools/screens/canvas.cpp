// The first named screen: everything that a canvas can draw, side by side.
#include "engine/draw/canvas.h"

#include <numbers>

#include "engine/director.h"
#include "engine/named_screen.h"

namespace {
PicturePtr ball() {
  constexpr int kSide = 64;
  std::vector<uint32_t> pixels;
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x) {
      const float far = std::hypot(static_cast<float>(x) - 31.5f, static_cast<float>(y) - 31.5f);
      const auto light = static_cast<uint32_t>(std::clamp(32 - far, 0.0f, 1.0f) * 255), red = light * static_cast<uint32_t>(255 - 3 * y) / 255;
      pixels.push_back(light << 24 | light / 4 << 16 | light / 3 << 8 | red);
    }
  return pictures::made("test/ball", kSide, kSide, pixels.data());
}

class Samples : public Node {
  const PicturePtr round = ball(), lost = pictures::find("test/lost.png");

  void draw(Canvas& canvas) override {
    canvas.rectangle({0, 0, 750, 1334}, {236, 224, 196});
    canvas.picture(*round, {50, 1150, 64, 64});
    canvas.picture(*round, {150, 1100, 160, 160});
    canvas.picture(*lost, {350, 1130, 96, 96});
    canvas.ninePatch(*round, {50, 950, 400, 90}, {31, 31, 2, 2});
    canvas.ninePatch(*round, {50, 900, 400, 20}, {31, 31, 2, 2});
    for (int i = 0; i < 12; ++i) {
      const float turn = static_cast<float>(i) * std::numbers::pi_v<float> / 12;
      canvas.segment({600, 1150}, Point{600, 1150} + Point{std::cos(turn), std::sin(turn)} * 110, 0.3f + static_cast<float>(i) * 0.6f, {150, 40, 30});
    }
    const Point corners[] = {{500, 850}, {700, 880}, {680, 1000}, {560, 1010}};
    canvas.polygon(corners, {40, 90, 60}, 0.7f);
    canvas.pushClip({50, 650, 150, 150});
    canvas.picture(*round, {0, 600, 220, 220});
    canvas.popClip();
    for (const bool inverted : {false, true}) {
      const float x = inverted ? 500 : 250;
      canvas.beginStencil(0.5f, inverted);
      canvas.picture(*round, {x + 20, 670, 110, 110});
      canvas.beginContent();
      canvas.rectangle({x, 650, 150, 150}, {60, 60, 140});
      canvas.segment({x, 650}, {x + 150, 800}, 8, {250, 210, 90});
      canvas.endMask();
    }
    canvas.grey = true;
    canvas.picture(*round, {50, 500, 100, 100});
    canvas.grey = false;
    canvas.picture(*pictures::qrCode("https://example.org/invite/4711"), {200, 460, 184, 184});
    const auto stretched = [&](const char* name, const Rect& box) {
      const PicturePtr picture = pictures::find(name);
      canvas.ninePatch(*picture, box, picture->centre());
    };
    stretched("look/card.png", {50, 150, 400, 250});
    stretched("look/button-gold.png", {150, 180, 200, 70});
    stretched("look/panel.png", {480, 150, 220, 250});
    stretched("look/bar.png", {500, 330, 180, 12});
  }
};

const NamedScreen screen{"canvas", [] { director().run(make<Samples>()); }, 0};
}  // namespace
