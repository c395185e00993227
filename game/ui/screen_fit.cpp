#include "game/ui/screen_fit.h"

#include "engine/director.h"
#include "engine/ui/image.h"
#include "game/config/screen.h"

namespace {
constexpr const char* kShade = "ScreenShade";
}

float windowDrop() {
  const Size frame = director().fit().frame;
  const double ratio = static_cast<double>(frame.height) / frame.width;
  if (ratio <= FULL_SCREEN_SIZE_RATE || WIN_SIZE().height < FULL_SCREEN_SIZE.height) return 0;
  if (ratio >= SHADE_SCREEN_SIZE_RATE) return SCREEN_Y_OFFSET;
  const float missing = SHADE_SCREEN_SIZE.height - static_cast<float>(std::ceil(CANVAS_WIDTH * ratio));
  return SCREEN_Y_OFFSET * (1 - missing / (SHADE_SCREEN_SIZE.height - FULL_SCREEN_SIZE.height));
}

void adaptLoginScene() {
  const NodePtr scene = director().scene();
  if (!scene) return;
  scene->removeChildren();
  director().setFrame(director().fit().frame);             // the window may have another size since
  scene->setSize(WIN_SIZE());
  const Size frame = director().fit().frame, size = scene->size();
  const double ratio = static_cast<double>(frame.height) / frame.width;
  const bool tall = ratio > FULL_SCREEN_SIZE_RATE;
  if (ratio > DEFAULT_SCRENN_SIZE_RATE && !tall) return;
  const auto shade = make<Image>(tall ? "ui_hp/images/img_0312_01.png" : "ui_hp/images/img_0312.png");
  shade->setName(kShade);
  const Size drawn = shade->picture()->size();             // a narrow strip, stretched along the sides
  shade->setCentre(tall ? Rect{0, 294, drawn.width, 1502} : Rect{525, 0, 750, drawn.height});
  shade->setSize(tall ? Size{750, 2040} : Size{1800, 1334});
  shade->setHollow(true);
  shade->setAnchor({0.5f, 0.5f});
  shade->setPosition({size.width / 2, size.height / 2 - (tall ? SCREEN_Y_OFFSET - windowDrop() : 0)});
  shade->setOrder(1000);
  shade->setVisible(!tall);
  scene->add(shade);
}

void setShadeVisible() {
  const NodePtr scene = director().scene();
  if (const NodePtr shade = scene ? scene->child(kShade) : nullptr) shade->setVisible(true);
}

void expandUIBackground(Widget root) {
  if (GetScreenHeightDis() > 0) root.size(WIN_SIZE());
}

void itemAdaptPhoneSize(const std::vector<Widget>& parts) {
  const float more = GetScreenHeightDis();
  if (more == 0) return;
  for (const Widget& part : parts) part.size({part.size().width, part.size().height + more});
}

void standAt(const Widget& tip, Point middle) {
  const Size own = tip.size(), scene = WIN_SIZE();
  const auto inside = [](float at, float length, float room) { return std::clamp(at, length / 2, std::max(length / 2, room - length / 2)); };
  tip.place({inside(middle.x, own.width, scene.width), inside(middle.y, own.height, scene.height)});
}
