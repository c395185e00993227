#include "game/ui/screen_fit.h"

#include "engine/director.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/config/screen.h"

namespace {

class Board : public Image {                               // with a pillar, where that has room
 public:
  explicit Board(bool itHasPillar) : Image(itHasPillar ? "ui_hp/images/img_0312.png" : "look/edge.png"), hasPillar(itHasPillar) {}

 private:
  void draw(Canvas& canvas) override {
    constexpr float kPillar = 124;
    if ((director().fit().offset.x >= kPillar) == hasPillar) Image::draw(canvas);
  }
  const bool hasPillar;
};

// Wood on both sides of the scene, further than any frame reaches.
NodePtr boardsBeside(Size scene) {
  constexpr float kFar = 2500;
  const NodePtr boards = make();
  for (const auto& [second, hasPillar] : {std::pair{false, false}, {false, true}, {true, false}, {true, true}}) {
    const auto board = make<Board>(hasPillar);
    board->setSize({kFar, scene.height});
    board->setMirrored(second, false);
    board->setAnchor({second ? 0.f : 1.f, 0});
    board->setPosition({second ? scene.width : 0, 0});
    board->setTouchable(true);                             // nobody sees what lies below
    boards->add(board);
  }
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
  if (static_cast<double>(frame.height) / frame.width > DEFAULT_SCRENN_SIZE_RATE) return;
  const NodePtr shade = boardsBeside(size);
  shade->setOrder(1000);
  scene->add(shade);
}

void expandUIBackground(Widget root, bool isWhole) {
  constexpr float kFar = 400;
  constexpr const char* kBeyond = "beyond";
  if (GetScreenHeightDis() <= 0) return;
  root.size(WIN_SIZE());
  const auto ground = root.as<Image>();
  if (!ground || !(ground->picture() || isWhole) || ground->child(kBeyond)) return;
  const auto beyond = make<Image>("look/wood-plain.png");  // on to the edges of a frame that is taller than the scene
  beyond->setName(kBeyond);
  beyond->setOrder(-1);
  beyond->setKeepsSize(true);
  beyond->setSlot({.x = Side::Fill, .y = Side::Fill, .margin = {.top = -kFar, .bottom = -kFar}, .apart = true});
  ground->add(beyond);
}

void itemAdaptPhoneSize(const std::vector<Widget>& parts) {
  const float more = GetScreenHeightDis();
  if (more == 0) return;
  for (const Widget& part : parts) {
    const auto view = part.as<ScrollView>();
    if (view && view->most() > 0)
      view->setMost(view->most() + more);
    else
      part.size({part.size().width, part.size().height + more});
  }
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
