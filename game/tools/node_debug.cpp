#include "game/tools/node_debug.h"

#include "engine/log.h"

namespace {

constexpr int64_t kNodeRect = 17224, kNodeCenter = 17226;

Sketch& sketchOn(Node& node, int64_t tag = 0) {
  constexpr int kAbove = 100;
  const NodePtr before = tag ? node.child(tag) : nullptr;
  if (before) before->remove();
  const auto sketch = make<Sketch>();
  sketch->setTag(tag);
  sketch->setOrder(kAbove);
  sketch->setSlot({.apart = true});                        // a row or column must not make room for it
  node.add(sketch);
  return *sketch;
}

}  // namespace

void NodeDebug::drawLine(Point from, Point to, Node& node, int64_t tag, const Sketch::Ink& ink) { sketchOn(node, tag).line(from, to, ink); }

void NodeDebug::drawRect(int64_t tag, const Rect& rect, Node& node, const Sketch::Ink& ink, float inset) {
  const Point low{rect.x + inset, rect.y + inset}, high{rect.x + rect.width - inset, rect.y + rect.height - inset};
  const Point corners[] = {low, {low.x, high.y}, high, {high.x, low.y}, low};
  Sketch& sketch = sketchOn(node, tag);
  for (size_t side = 0; side < 4; ++side) sketch.line(corners[side], corners[side + 1], ink);
  Log::info("draw rect: x={:.0f}, y={:.0f}, w={:.0f}, h={:.0f}", low.x, low.y, high.x - low.x, high.y - low.y);
}

void NodeDebug::drawPoint(Point at, Node& node, const Sketch::Ink& ink) { sketchOn(node).line(at, at, ink); }

void NodeDebug::drawNodeRect(Node& node, const Sketch::Ink& ink) {
  const Size size = node.size();
  drawRect(kNodeRect, {0, 0, size.width, size.height}, node, ink);
}

void NodeDebug::drawNodeCenter(Node& node, const Sketch::Ink& ink) {
  const Point middle{node.size().width / 2, node.size().height / 2};
  drawLine(middle, middle, node, kNodeCenter, ink);
}
