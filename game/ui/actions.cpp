#include "game/ui/actions.h"

#include <cmath>

#include "engine/director.h"
#include "engine/ui/scroll_view.h"
#include "game/core/dice.h"

void cascadeOpacity(Node& node) {
  node.setCascade(true, false);
  for (const NodePtr& child : node.children()) cascadeOpacity(*child);
}

namespace {

struct Shaken {
  Widget what;
  Point home;
  ActionId action = 0;
} shaken;

void jumpTo(Node& node, Point place, size_t number) {
  constexpr float kBelow = 30;
  node.stopActions();
  cascadeOpacity(node);
  node.setOpacity(0);                                      // hidden ones would take no room in a row or column
  node.setPosition({node.position().x, place.y - kBelow});
  node.run(sequence(wait(0.05 * static_cast<double>(number)), fadeTo(0, 255), moveTo(0.15, place)));
}

}  // namespace

ActionPtr Actions::shock() { return sequence(scaleTo(0.06, {1.1f, 1.1f}), scaleTo(0.06, {1, 1})); }

ActionPtr Actions::flashIn(float by, double seconds, bool fromLeft) {
  return moveBy(seconds, {fromLeft ? by : -by, 0}, [](float part) { return std::pow(part, 0.1f); });
}

ActionPtr Actions::upAndDown(int times, double seconds) {
  ActionPtr hop = sequence(moveBy(seconds, {0, 18}), moveBy(seconds, {0, -18}));
  return times > 0 ? repeat(times, std::move(hop)) : forever(std::move(hop));
}

ActionPtr Actions::upAndDown2(double seconds, float by) {
  return forever(sequence(moveBy(seconds, {0, by}), moveBy(seconds, {0, -by}), moveBy(seconds, {0, -by}), moveBy(seconds, {0, by})));
}

ActionPtr Actions::getShakeAction(double seconds, float degrees) {
  return forever(sequence(rotateTo(seconds / 2, -degrees), rotateTo(seconds, degrees), rotateTo(seconds, -degrees), rotateTo(seconds, degrees),
                          rotateTo(seconds / 2, 0), wait(1)));
}

ActionPtr Actions::blinkInOpacity(double seconds, int opacity1, int opacity2) {
  return forever(sequence(fadeTo(seconds, opacity1), fadeTo(seconds, opacity2)));
}

void Actions::show(const Widget& widget) {
  const NodePtr node = widget.node();
  if (!node) return;
  node->stopActions();
  node->setScale(0.9f);
  node->run(sequence(scaleTo(0.08, {1.1f, 1.1f}), scaleTo(0.06, {1, 1})));
}

void Actions::listFadeInItem(const Widget& list, double apart, double seconds, int columns) {
  const NodePtr node = list.node();
  if (!node) return;
  int number = 0;
  const auto view = list.as<ScrollView>();
  for (const NodePtr& item : node->inside().children()) {
    if (!item->visible() || item->slot().apart || (view && !view->shows(*item))) continue;
    cascadeOpacity(*item);
    item->setOpacity(0);
    item->run(sequence(wait(apart * (number++ / columns)), fadeTo(seconds, 255)));
  }
}

void Actions::listJumpItem(const Widget& list, const std::vector<Point>& places) {
  const NodePtr node = list.node();
  if (!node) return;
  const std::vector<NodePtr> items = node->inside().children();
  for (size_t i = 0; i < std::min(items.size(), places.size()); ++i) jumpTo(*items[i], places[i], i);
}

void Actions::listJumpItem2(const std::vector<Widget>& parts) {
  for (size_t i = 0; i < parts.size(); ++i) jumpTo(*parts[i].node(), parts[i].place(), i);
}

void Actions::Dialog_JumpIntoScreen(Scope& scope, const Widget& panel, Fn then) {
  const NodePtr node = panel.node();
  if (!node) return;
  node->stopActions();
  node->setScale(0);
  node->run(sequence(scaleTo(0.2, {1, 1}), call(scope.guard(std::move(then)))));
}

void Actions::dialogAction(Scope& scope, const Widget& panel, DIALOG_ACTION kind, double seconds, const std::vector<Widget>& hidden, Fn then) {
  const NodePtr node = panel.node();
  if (!node) return;
  for (const Widget& part : hidden) part.hide();
  if (then) then = scope.guard(std::move(then));
  const auto opened = [hidden, then = std::move(then)] {
    if (then) then();
    for (const Widget& part : hidden) part.show();
  };
  if (kind == DIALOG_ACTION::FADE) {
    cascadeOpacity(*node);
    node->setOpacity(0);
    node->run(sequence(fadeTo(seconds, 255), call(opened)));
  } else {
    node->setScale(0.1f);
    node->run(sequence(scaleTo(seconds, {1, 1}), call(opened)));
  }
}

void Shake::startShakeScreen(const Widget& what, float strength, double seconds, double moveSeconds, Way way) {
  clear();
  const NodePtr node = what ? what.node() : director().scene();
  if (!node) return;
  const Point home = node->position();
  moveSeconds = std::max(moveSeconds, kUpdate);
  std::vector<ActionPtr> moves;
  for (double passed = 0, side = -1; passed < seconds; passed += moveSeconds, side = -side) {
    const double left = (seconds - passed) / seconds, soft = left > 0.6 ? 1 : left > 0.3 ? 0.4 : 0.2;
    const float by = static_cast<float>(side * soft) * strength;
    const auto any = [most = static_cast<int>(strength)] { return static_cast<float>(roll(1, 2 * most) - most); };
    moves.push_back(moveTo(moveSeconds, home + (way == Anywhere ? Point{any(), any()} : way == Sideways ? Point{by, 0} : Point{0, by})));
  }
  moves.push_back(call(clear));
  shaken = {Widget(node), home, node->run(sequence(std::move(moves)))};
}

void Shake::clear() {
  const Shaken last = std::exchange(shaken, {});
  const NodePtr node = last.what.node();
  if (!node) return;
  node->stop(last.action);
  node->setPosition(last.home);
}
