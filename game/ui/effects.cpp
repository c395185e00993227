#include "game/ui/effects.h"

#include <cmath>

#include "engine/action.h"
#include "engine/draw/mask.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/loading_bar.h"

namespace {

// A child that takes no room. What acts on the parent runs on one of its own, so that stopping it stops nothing else.
template <class T = Node, class... A> std::shared_ptr<T> childOnce(const NodePtr& parent, std::string_view name, A&&... arguments) {
  if (const NodePtr known = parent->child(name)) return std::dynamic_pointer_cast<T>(known);
  const auto child = make<T>(std::forward<A>(arguments)...);
  child->setName(name);
  child->setAnchor({0.5f, 0.5f});
  child->setSlot({.apart = true});
  parent->add(child);
  return child;
}

void dropChild(const NodePtr& parent, std::string_view name) {
  if (const NodePtr child = parent->child(name)) child->remove();
}

ActionPtr scaleParent(double seconds, float from, float to) {
  return tween(seconds, from, to, [](Node& node, double scale) { node.parent()->setScale(static_cast<float>(scale)); }, ease::sineOut);
}

void count(const Scope& scope, const Widget& widget, double from, double to, double seconds, std::function<void(double)> show, Fn then) {
  constexpr const char* kName = "counting";                // bars have a label "count"
  const NodePtr node = widget.node();
  if (!node) return;
  dropChild(node, kName);
  const auto step = [show = scope.guard(std::move(show))](Node&, double value) { show(value); };
  childOnce(node, kName)->run(sequence(tween(seconds, from, to, step), call(scope.guard(std::move(then))), removeSelf()));
}

constexpr std::pair<std::string_view, Color> kFrames[] = {{ButtonEffect::RECT, {255, 215, 90}},   {ButtonEffect::RECT2, {255, 233, 160}},
                                                          {ButtonEffect::RECT3, {143, 227, 154}}, {ButtonEffect::RECT4, {255, 150, 196}},
                                                          {ButtonEffect::RECT5, {255, 184, 74}},  {ButtonEffect::RECT6, {111, 196, 255}}};

// A line of light around its parent with two sparks on it, as broad around a long row as around a button.
class RunningFrame : public Node {
 public:
  explicit RunningFrame(Color color) {
    for (const auto& part : {line, sparks[0], sparks[1]}) {
      part->setColor(color);
      part->setAnchor({0.5f, 0.5f});
      add(part);
    }
    line->setKeepsSize(true);
    line->setCentre({40, 40, 48, 48});
    line->run(forever(sequence(fadeTo(0.6, 140), fadeTo(0.6, 255))));
  }
  void surround() {
    constexpr float kGlow = 14, kBeside = 4, kInside = -3; // kGlow: from the line to the edge of its picture
    constexpr double kRound = 2.4;
    const Size box = parent()->size();
    if (std::exchange(surrounded, box) == box) return;     // the sparks run on
    const float beside = isCut(box.width + 2 * kGlow) ? kInside : kBeside;
    const Size way{box.width + 2 * beside, box.height + 2 * beside};
    setPosition({box.width / 2, box.height / 2});
    line->setSize({way.width + 2 * kGlow, way.height + 2 * kGlow});
    for (const double start : {0.0, 0.5}) {
      const auto& spark = sparks[start > 0 ? 1 : 0];
      spark->stopActions();
      spark->run(forever(tween(kRound, start, start + 1, [way](Node& node, double at) { node.setPosition(onEdge(way, at)); })));
    }
  }

 private:
  void entered() override {
    surrounded = {};                                       // only now it can tell
    surround();
  }
  bool isCut(float width) const {                          // by the list that it stands in
    for (const Node* above = parent(); above; above = above->parent())
      if (const auto* const control = dynamic_cast<const Control*>(above); control && control->clips()) return above->size().width < width;
    return false;
  }
  static Point onEdge(Size way, double at) {               // from the upper left corner on, clockwise; 1 is a whole round
    const auto far = static_cast<float>((at - std::floor(at)) * 2) * (way.width + way.height);
    const float half = way.width + way.height, rest = far < half ? far : far - half;
    const Point there = rest < way.width ? Point{rest - way.width / 2, way.height / 2} : Point{way.width / 2, way.height / 2 - (rest - way.width)};
    return far < half ? there : Point{} - there;
  }
  std::shared_ptr<Image> line = make<Image>("fx/frame.png"), sparks[2]{make<Image>("fx/spark.png"), make<Image>("fx/spark.png")};
  Size surrounded{};
};

// Whether it is such a frame.
bool frame(const NodePtr& node, std::string_view effect, bool on) {
  const auto found = std::ranges::find(kFrames, effect, &std::pair<std::string_view, Color>::first);
  if (found == std::end(kFrames)) return false;
  if (!on) {
    dropChild(node, effect);
  } else if (const auto light = childOnce<RunningFrame>(node, effect, found->second)) {
    light->setOrder(1);
    light->surround();
  }
  return true;
}

}  // namespace

void highlight(const Widget& widget, std::string_view effect, bool on) {
  constexpr float kRound = 1.28f, kRim = 6;                // the line of light is inside the size of the effect, and outside of the box
  const NodePtr node = widget.node();
  if (!node || frame(node, effect, on)) return;
  const NodePtr known = node->child(effect);
  if (!on) {
    if (known) known->setVisible(false);
    return;
  }
  const auto light = known ? std::dynamic_pointer_cast<Animation>(known) : Animation::of(effect);
  if (!light) return;
  Size size = node->size();
  const Size own = light->size();
  light->setPosition({size.width / 2, size.height / 2});
  if (effect.starts_with("circ") || effect == ButtonEffect::CIRCLE_GREEN)
    size.width = size.height = (size.width + size.height) / 2;   // a ring stays round
  light->setScale({(size.width + kRim) * kRound / own.width, (size.height + kRim) * kRound / own.height});
  if (!known) {
    light->setName(effect);
    light->setSlot({.apart = true});
    light->setOrder(1);
    node->add(light);
  }
  if (known && known->visible()) return;                   // it runs on
  light->setVisible(true);
  light->play();
}

void addBtnTxtMbBlack(const Widget& widget) {
  const auto button = widget.as<Button>();
  TextStyle style = button->titleStyle();
  style.outline = kBlack;
  style.outlineWidth = 2;
  button->setTitleStyle(style);
}

NodePtr createBlendLabel(std::string_view text, std::string_view picture, float size) {
  constexpr int kSteps = 4;                                // a mask shows a pixel or it doesn't, so soft edges take several
  const NodePtr all = make();
  for (int step = 0; step < kSteps; ++step) {
    const auto letters = make<Label>(text, TextStyle{.size = size});
    const auto filling = make<Image>(picture);
    filling->setKeepsSize(true);
    filling->setAnchor({});
    filling->setSize(letters->size());
    filling->setOpacity(255 / (kSteps - step));
    const auto mask = make<Mask>();
    mask->setStencil(letters, (static_cast<float>(step) + 0.5f) / kSteps);
    mask->add(filling);
    all->setSize(letters->size());
    all->add(mask);
  }
  return all;
}

void pulse(const Widget& widget, bool on) {
  constexpr const char* kName = "pulse";
  const NodePtr node = widget.node();
  if (!node || on == static_cast<bool>(node->child(kName))) return;
  if (on) return void(childOnce(node, kName)->run(forever(sequence(scaleParent(1, 1, 1.2f), scaleParent(1, 1.2f, 1)))));
  dropChild(node, kName);
  node->setScale(1);
}

void label_shock(const Widget& widget) {
  constexpr const char* kName = "shock";
  const NodePtr node = widget.node();
  if (!node) return;
  dropChild(node, kName);
  childOnce(node, kName)->run(sequence(scaleParent(0.3, 1, 1.5f), scaleParent(0.3, 1.5f, 1), removeSelf()));
}

AnimationPtr playOnce(Scope& scope, const Widget& parent, std::string_view effect, Fn then) {
  const NodePtr node = parent.node();
  const AnimationPtr animation = Animation::of(effect);
  if (!node || !animation) return nullptr;
  animation->setSlot({.apart = true});
  animation->setPosition({node->size().width / 2, node->size().height / 2});
  animation->setOrder(1);
  const auto after = std::make_shared<Fn>(std::move(then));
  if (*after)
    scope.atEnd([after = std::weak_ptr(after)] { // an effect that has left the scene rests, and what it holds would never go
      if (const auto waiting = after.lock()) *waiting = {};
    });
  animation->onComplete([animation = animation.get(), after] {
    const NodePtr held = animation->shared_from_this();
    held->remove();
    if (const Fn call = std::exchange(*after, {})) call();
  });
  node->add(animation);
  animation->play({}, Animation::Rounds::Once);
  return animation;
}

void countTo(Scope& scope, const Widget& label, int64_t from, int64_t to, double seconds, std::function<std::string(int64_t)> text, Fn then) {
  if (!text) text = [](int64_t number) { return std::to_string(number); };
  label.text(text(from));
  const auto write = [label, text = std::move(text)](double number) { label.text(text(std::llround(number))); };
  count(scope, label, static_cast<double>(from), static_cast<double>(to), seconds, write, std::move(then));
}

void progressToPercent(Scope& scope, const Widget& widget, double percent, double seconds, std::function<void(double)> each, Fn then) {
  const auto bar = widget.as<LoadingBar>();
  if (!bar) return;
  const auto fill = [widget, each = std::move(each)](double value) {
    widget.percent(value);
    if (each) each(value);
  };
  count(scope, widget, bar->percent(), std::floor(percent + 0.5), seconds, fill, std::move(then));
}

void progressFromZero(Scope& scope, const Widget& widget, double seconds, std::function<void(double)> each, Fn then) {
  const auto bar = widget.as<LoadingBar>();
  if (!bar) return;
  const double full = bar->percent();
  bar->setPercent(0);
  progressToPercent(scope, widget, full, seconds, std::move(each), std::move(then));
}

void addTipToProgressBar(const Widget& widget, std::string_view picture) {
  constexpr float kOver = 10;
  const auto bar = widget.as<LoadingBar>();
  if (!bar) return;
  const NodePtr node = widget.node();
  const auto marker = childOnce<Image>(node, "marker", picture);
  if (node->children().front() != marker) node->insert(0, marker);         // below the numbers
  const Size size = bar->size();
  marker->setScale({1, (size.height + kOver) / std::max(1.f, marker->size().height)});
  marker->setPosition({size.width * static_cast<float>(bar->percent() / 100), size.height / 2});
}
