#pragma once
#include "engine/text/text_layout.h"

// What labels and rich texts share: a text in a node. Without a size of its own it is as large as its text, and known at once.
// setSize() gives it a box: a width alone breaks the lines, and the height follows.
class TextNode : public Node {
 public:
  void setAlign(Align newAcross, Align newUpright);
  void setAlign(Align newAcross) { setAlign(newAcross, upright); }
  void setLineSpace(float);

  Size size() const override;
  void setSize(Size box) override;                         // 0, 0: as large as its text again
  Size textSize() const { return layout().size(); }        // what its signs take, also inside a box
  const TextLayout& layout() const;
  float share() const;                                     // of their size that its letters still have
  Point corner() const;                                    // the upper left one of its text, in points of the node

 protected:
  explicit TextNode(Align upright) : upright(upright) {}
  TextNode(const TextNode&) = default;
  void draw(Canvas&) override;
  void changed();                                          // to be laid out again
  virtual void lay(TextLayout&, Size box) const = 0;
  TextLayout::Options options(float width) const { return {.width = width, .align = across, .lineSpace = lineSpace}; }
  TextLayout::Shown shown{1e9f, 1};
  mutable float share_ = 1;

 private:
  const TextLayout& laid() const;                          // in the box as it is
  Align across = Align::Left, upright;
  float lineSpace = 0;
  Size given;
  mutable bool stale = true;
  mutable TextLayout layout_;
};
