/*
 * Keeps a text laid out for the box of its node and draws it there. Changes only mark the layout
 * stale; the next call that needs it has lay() do the work, once for several changes. size(),
 * layout() and share() let Node::size() run first, since that may change the box.
 */
#include "engine/text/text_node.h"

void TextNode::setAlign(Align newAcross, Align newUpright) {
  if (across == newAcross && upright == newUpright) return;
  across = newAcross;
  upright = newUpright;
  stale = true;
  redraw();
}

void TextNode::setLineSpace(float space) {
  if (lineSpace == space) return;
  lineSpace = space;
  changed();
}

void TextNode::setSize(Size box) {
  if (given == box) return;
  given = box;
  stale = true;
  Node::setSize(box);
}

void TextNode::changed() {
  stale = true;
  // With both sides given, a new text can't change the node's size, so a redraw is enough.
  if (given.width > 0 && given.height > 0) return redraw();
  needLayout();
}

Size TextNode::size() const {
  Node::size();                                            // those above may stretch it
  if (given.width > 0 && given.height > 0) return given;
  const Size own = laid().size();
  return {given.width > 0 ? given.width : own.width, given.height > 0 ? given.height : own.height};
}

const TextLayout& TextNode::layout() const {
  Node::size();
  return laid();
}

float TextNode::share() const {
  layout();                                                // which works it out
  return share_;
}

const TextLayout& TextNode::laid() const {
  if (std::exchange(stale, false)) lay(layout_, given);
  return layout_;
}

Point TextNode::corner() const {
  const Size own = textSize(), box{given.width > 0 ? given.width : own.width, given.height > 0 ? given.height : own.height};
  // Points of the node go upwards, so the text's own height is added: 40 high in the middle of a
  // box of 100, its top is at (100 - 40) * 0.5 + 40 = 70.
  return {(box.width - own.width) * shareBefore(across), (box.height - own.height) * shareBefore(upright) + own.height};
}

void TextNode::draw(Canvas& canvas) { laid().draw(canvas, corner(), shown); }
