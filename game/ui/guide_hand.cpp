#include "game/ui/guide_hand.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/draw/mask.h"
#include "engine/ui/panel.h"
#include "game/config/screen.h"

namespace {

constexpr const char *kHand = "guide_hand", *kRings = "guide_rings";
constexpr int kGuideLayer = 1000;
constexpr float kHandHeight = 96;

template <class Make> NodePtr partOf(Node& node, const char* name, int order, Make makePart) {
  NodePtr part = node.child(name);
  if (part) return part;
  part = makePart();
  part->setName(name);
  part->setOrder(order);
  part->setSlot({.apart = true});
  node.add(part);
  return part;
}

// A hand there would lie under the bars at the top of the screen, or beyond it.
bool isAboveTheView(const Node& node, Point at) {
  constexpr float kBars = 130;
  const NodePtr& scene = director().scene();
  if (!scene || !node.running()) return false;
  const float top = scene->toLocal(node.toWorld(at)).y + kHandHeight / 2;
  return top > scene->size().height - kBars;
}

// One that points at the right edge of the screen is not cut off there.
Point besideTheEdge(const Node& hand, Point at) {
  const Node& node = *hand.parent();
  const NodePtr& scene = director().scene();
  if (!scene || !node.running()) return at;
  const float edge = scene->size().width, last = edge - hand.size().width / 2;
  const Point seen = scene->toLocal(node.toWorld(at));
  return seen.x > last && seen.x < edge ? node.toLocal(scene->toWorld({last, seen.y})) : at;
}

}  // namespace

void showGuideHand(const Widget& widget, Hand kind, bool withRings, std::optional<Point> at) {
  const NodePtr node = widget.node();
  if (!node) return;
  const Size size = node->size();
  if (withRings) {
    const NodePtr rings = partOf(*node, kRings, 5, [] { return Animation::of("yd_select"); });
    rings->setPosition({size.width / 2, size.height / 2});
    static_cast<Animation&>(*rings).play();
  }
  const NodePtr hand = partOf(*node, kHand, 6, [] { return make<Image>(); });
  hand->stopActions();
  const auto stand = [image = std::static_pointer_cast<Image>(hand).get(), kind, home = at.value_or(Point{size.width, size.height})] {
    constexpr float kTip = 18;                             // so far from the other side
    const bool turns = kind == Hand::Down && isAboveTheView(*image->parent(), home);
    image->setPicture(kind == Hand::Up || turns ? "ui_hp/images/img_0350.png" : "ui_hp/images/img_0351.png");
    const Point place = besideTheEdge(*image, home);
    image->setPosition(turns ? place - Point{0, kHandHeight + kTip} : place);
  };
  stand();
  hand->run(foreverSmooth(sequence(call(stand), moveBy(0.3, {0, 20}), moveBy(0.6, {0, -40}), moveBy(0.3, {0, 20}))));
}

void removeGuideHand(const Widget& widget) {
  const NodePtr node = widget.node();
  if (!node) return;
  for (const char* name : {kHand, kRings})
    if (const NodePtr part = node->child(name)) part->remove();
}
void removeGuideHand(const Widget& widget, double after) {
  const NodePtr node = widget.node();
  if (!node) return;
  const auto remove = [node = node.get()] { removeGuideHand(Widget(node->shared_from_this())); };
  if (const NodePtr hand = node->child(kHand)) hand->run(sequence(wait(after), call(remove)));
}

void setGuideWithSpecificClick(const Widget& target, Fn done, std::optional<Hand> hand) {
  const NodePtr node = target.node();
  const NodePtr& scene = director().scene();
  if (!node || !scene) return;
  const Size size = node->size();
  const Point centre = scene->toLocal(node->toWorld({size.width / 2, size.height / 2}));

  const auto dark = make<Panel>();
  dark->setGround(kBlack, 150);
  const ScreenFit& fit = director().fit();                 // a frame may show more than the scene
  dark->setSize(fit.visible);
  dark->setPosition(Point{} - fit.offset);
  const auto hole = make<Image>("ui_hp/images/mask.png");
  hole->setScale((size.width + 20) / hole->size().width);
  hole->setPosition(centre);
  const auto mask = make<Mask>();
  mask->setStencil(hole, 0, true);
  mask->add(dark);

  const NodePtr guide = make();
  guide->setOrder(kGuideLayer);
  guide->add(mask);
  const float beside = (size.height + kHandHeight) / 2;
  if (hand) showGuideHand(Widget(guide), *hand, false, centre + Point{0, *hand == Hand::Down ? beside : -beside});
  TouchListener touch;
  touch.began = [guide = guide.get(), target, done = std::move(done)](const Finger& finger) {
    const NodePtr wanted = target.node();
    if (wanted && !wanted->covers(finger.at)) return true;
    guide->remove();
    if (done) done();
    return false;
  };
  guide->listen(std::move(touch));
  scene->add(guide);
}
