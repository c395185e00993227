#include "game/ui/effects.h"

#include "engine/action.h"
#include "engine/ui/image.h"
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
  constexpr const char* kName = "counting";               // bars have a label "count"
  const NodePtr node = widget.node();
  if (!node) return;
  dropChild(node, kName);
  const auto step = [show = scope.guard(std::move(show))](Node&, double value) { show(value); };
  childOnce(node, kName)->run(sequence(tween(seconds, from, to, step), call(scope.guard(std::move(then))), removeSelf()));
}

}  // namespace

void highlight(const Widget& widget, std::string_view effect, bool on) {
  constexpr float kRound = 1.28f, kRim = 6;                // the line of light is inside the size of the effect, and outside of the box
  const NodePtr node = widget.node();
  if (!node) return;
  const NodePtr known = node->child(effect);
  if (!on) {
    if (known) known->setVisible(false);
    return;
  }
  const auto light = known ? std::dynamic_pointer_cast<Animation>(known) : Animation::of(effect);
  if (!light) return;
  const Size size = node->size(), own = light->size();
  light->setPosition({size.width / 2, size.height / 2});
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
  animation->onComplete([animation = animation.get(), then = scope.guard(std::move(then))] {
    const NodePtr held = animation->shared_from_this();
    held->remove();
    then();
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
