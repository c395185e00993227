/*
 * Draws debugging marks over a node: outlines, centres, points and the boxes of a text's signs.
 * Each drawing goes on a Sketch that sketchOn() adds as a child, in the node's own coordinates. A
 * tag lets a repeated drawing replace the one before; drawPoint() gives none, so its marks add up.
 */
#include "game/tools/node_debug.h"

#include "engine/log.h"

namespace {

// Each kind of mark has its own tag, so drawing one anew leaves the others in place.
constexpr int64_t kTextureRect = 17223, kNodeRect = 17224, kTextureCenter = 17225, kNodeCenter = 17226, kSigns = 17227;

Sketch& sketchOn(Node& node, int64_t tag = 0) {
  constexpr int kAbove = 100;
  // Tag 0 stands for no tag: nothing is looked up or removed.
  const NodePtr before = tag ? node.child(tag) : nullptr;
  if (before) before->remove();
  const auto sketch = make<Sketch>();
  sketch->setTag(tag);
  sketch->setOrder(kAbove);
  sketch->setSlot({.apart = true});                        // a row or column must not make room for it
  node.add(sketch);
  return *sketch;
}

void outline(Sketch& sketch, const Rect& box, const Sketch::Ink& ink) {
  // The first corner stands again at the end, so four lines close the box.
  const Point low{box.x, box.y}, high{box.x + box.width, box.y + box.height}, corners[] = {low, {low.x, high.y}, high, {high.x, low.y}, low};
  for (size_t side = 0; side < 4; ++side) sketch.line(corners[side], corners[side + 1], ink);
}

Rect inkedOf(const Image& image) {                         // in its own points
  if (!image.picture()) return {};
  const Size own = image.picture()->size(), shown = image.size();
  // From the picture's size to the size shown: in a picture 100 wide shown at 200, ink that starts
  // at 10 and is 50 wide becomes 20 and 100.
  const float x = shown.width / own.width, y = shown.height / own.height;
  const Rect inked = image.picture()->inked();
  return {inked.x * x, inked.y * y, inked.width * x, inked.height * y};
}

}  // namespace

void NodeDebug::drawLine(Point from, Point to, Node& node, int64_t tag, const Sketch::Ink& ink) { sketchOn(node, tag).line(from, to, ink); }

void NodeDebug::drawRect(int64_t tag, const Rect& rect, Node& node, const Sketch::Ink& ink, float inset) {
  // Both sides lose the inset: with 2, a box of 100 x 50 shrinks to 96 x 46.
  const Rect box{rect.x + inset, rect.y + inset, rect.width - 2 * inset, rect.height - 2 * inset};
  outline(sketchOn(node, tag), box, ink);
  Log::info("draw rect: x={:.0f}, y={:.0f}, w={:.0f}, h={:.0f}", box.x, box.y, box.width, box.height);
}

// A line from a point to itself marks the point.
void NodeDebug::drawPoint(Point at, Node& node, const Sketch::Ink& ink) { sketchOn(node).line(at, at, ink); }

void NodeDebug::drawNodeRect(Node& node, const Sketch::Ink& ink) {
  const Size size = node.size();
  drawRect(kNodeRect, {0, 0, size.width, size.height}, node, ink);
}

void NodeDebug::drawNodeCenter(Node& node, const Sketch::Ink& ink) {
  const Point middle{node.size().width / 2, node.size().height / 2};
  drawLine(middle, middle, node, kNodeCenter, ink);
}

void NodeDebug::drawTextureRect(Image& image, const Sketch::Ink& ink) { drawRect(kTextureRect, inkedOf(image), image, ink); }

void NodeDebug::drawTextureRectCenter(Image& image, const Sketch::Ink& ink) {
  const Rect box = inkedOf(image);
  const Point middle{box.x + box.width / 2, box.y + box.height / 2};
  drawLine(middle, middle, image, kTextureCenter, ink);
}

void NodeDebug::drawSigns(RichText& text, const Sketch::Ink& ink) {
  // One sketch serves all signs, since a second sketchOn() with this tag would remove the first.
  Sketch& sketch = sketchOn(text, kSigns);
  const Point upperLeft = text.corner();
  for (const TextLayout::Sign& sign : text.layout().signs()) {
    // Sign boxes count downwards from the upper left corner, the node upwards: with the corner at
    // 100, a y of 10 and a height of 20, the low edge is at 70.
    const Rect box{upperLeft.x + sign.box.x, upperLeft.y - sign.box.y - sign.box.height, sign.box.width, sign.box.height};
    const Point middle{box.x + box.width / 2, box.y + box.height / 2};
    outline(sketch, box, ink);
    sketch.line(middle, middle, kRed);
  }
}
