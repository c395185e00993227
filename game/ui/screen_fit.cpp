#include "game/ui/screen_fit.h"

#include "engine/director.h"
#include "engine/ui/image.h"
#include "game/config/screen.h"

namespace {
constexpr const char* kShade = "ScreenShade";

// Wood on both sides of the scene, or above and below it, further than any frame reaches.
NodePtr boardsAround(Size scene, bool tall) {
  constexpr float kFar = 2500;
  const Point way = tall ? Point{0, 1} : Point{1, 0};
  const NodePtr boards = make();
  for (const bool second : {false, true}) {
    const auto board = make<Image>(tall ? "ui_hp/images/img_0312_01.png" : "ui_hp/images/img_0312.png");
    board->setSize(tall ? Size{scene.width, kFar} : Size{kFar, scene.height});
    board->setMirrored(second && !tall, second && tall);
    board->setAnchor(second ? Point{} : way);
    board->setPosition(second ? Point{way.x * scene.width, way.y * scene.height} : Point{});
    board->setTouchable(true);                             // nobody sees what lies below
    boards->add(board);
  }
  boards->setPosition({0, tall ? windowDrop() : 0});
  return boards;
}
}  // namespace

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
  const NodePtr shade = boardsAround(size, tall);
  shade->setName(kShade);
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

void standOver(const Widget& tip, const Widget& part) {
  if (!part) return;
  const Size size = part.size();
  const Point top = part.node()->toWorld({size.width / 2, size.height});
  standAt(tip, {top.x, top.y + tip.size().height / 2});
}
