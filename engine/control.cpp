/*
 * Turns finger phases into calls of the touch and tap handlers, and keeps what lies in a node
 * inside its box while it is painted. A tap made by code takes the same way through touched() as a
 * finger's phases do.
 */
#include "engine/control.h"

#include "engine/draw/canvas.h"
#include "engine/log.h"

void Control::setClip(bool clip) {
  if (clip_ == clip) return;
  clip_ = clip;
  redraw();
}

void Control::paintTree(Canvas& canvas, const Affine& outer, const Tint& inherited) {
  if (!clip_ || !visible()) return Node::paintTree(canvas, outer, inherited);
  const Size own = size();
  canvas.at = outer * local();
  canvas.pushClip({0, 0, own.width, own.height});
  Node::paintTree(canvas, outer, inherited);
  canvas.popClip();
}

void Control::onTouch(std::function<void(Phase, const Finger&)> call) {
  touch = call ? std::make_shared<std::function<void(Phase, const Finger&)>>(std::move(call)) : nullptr;
}

void Control::onTap(Fn call) { tapped = call ? std::make_shared<Fn>(std::move(call)) : nullptr; }

// The node and the running handler are held until the call is over, so a handler may replace
// itself or let go of the node. The tap handler is fetched after the touch handler has run: one
// set in there counts already.
void Control::touched(Phase phase, const Finger& finger) {
  const NodePtr self = shared_from_this();
  if (const std::shared_ptr held = touch) Errors::guarded("touch", [&] { (*held)(phase, finger); });
  if (phase != Phase::Ended) return;
  if (const std::shared_ptr held = tapped) Errors::guarded("tap", *held);
}

void Control::tap() {
  if (!touchable_) return;
  const Size own = size();
  const Point middle = toWorld({own.width / 2, own.height / 2});
  const NodePtr self = shared_from_this();
  touched(Phase::Began, {0, middle, middle, {}});
  touched(Phase::Ended, {0, middle, middle, {}});
}
