#include "game/ui/fly_in.h"

#include "game/config/screen.h"
#include "game/core/flow.h"
#include "game/ui/hold.h"

ActionPtr flyAround(double seconds, Point from, Point bend, Point to) {
  return tween(seconds, 0, 1, [=](Node& node, double way) {
    const auto t = static_cast<float>(way), left = 1 - t;
    node.setPosition(from * (left * left) + bend * (2 * left * t) + to * (t * t));
  });
}

void flyIn(Scope& scope, const Widget& widget, Fn then) {
  constexpr double kBeat = 0.2, kFlight = 1;
  constexpr float kLarge = 1.2f;
  const NodePtr node = widget.node();
  if (!node || !node->parent()) return then ? then() : void();
  const Size window = WIN_SIZE(), size = node->size();
  const Point end = node->position(), anchor = node->anchor(), middle = node->parent()->toLocal({window.width / 2, window.height / 2});
  scope.after(2 * kBeat + kFlight, [hold = holdTouches()] {});
  widget.show().fade(255);
  node->stopActions();
  node->setPosition(middle + Point{(anchor.x - 0.5f) * size.width, (anchor.y - 0.5f) * size.height});
  node->run(sequence(scaleTo(kBeat, {kLarge, kLarge}), scaleTo(kBeat, {1, 1}), moveTo(kFlight, end, ease::cubicOut), call(std::move(then))));
}

void flyCopy(Scope& scope, const Widget& screen, const Widget& what, const Widget& to, double seconds, float scale, Fn then) {
  const NodePtr here = screen.node(), copy = what.node()->copy();
  const auto middleOf = [&](const Widget& part) { return here->toLocal(part.node()->toWorld({part.size().width / 2, part.size().height / 2})); };
  copy->setSlot({.apart = true});
  copy->setAnchor({0.5f, 0.5f});
  copy->setOrder(1);
  copy->setPosition(middleOf(what));
  here->add(copy);
  copy->run(together(moveTo(seconds, middleOf(to)), scaleTo(seconds, {scale, scale})));
  const Step flight = [&scope, seconds](const Fn& done) { scope.after(seconds, done); };
  const Step arrival = [then = std::move(then)](const Fn& done) {
    if (then) then();
    done();
  };
  play(scope, {flight, arrival}, [copy] { copy->remove(); });
}
