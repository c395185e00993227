#pragma once
#include <string>
#include <string_view>

#include "engine/text/text_layout.h"

// How a text keeps within its box. What still has no room is cut off with "…".
enum class Fit : uint8_t {
  Wrap,                                                    // breaks its lines, then shrinks
  Shrink,                                                  // stays on its lines, with smaller letters
  Shorten,                                                 // keeps its letters
};

// A text of one look. Without a size of its own it is as large as its text, and known at once.
// setSize() gives it a box: a width alone breaks the lines, and the height follows.
class Label : public Node {
 public:
  explicit Label(std::string_view text = {}, const TextStyle& = {});
  const std::string& text() const { return text_; }
  const TextStyle& style() const { return style_; }
  void setText(std::string_view);
  void setStyle(const TextStyle&);
  void setFit(Fit);
  void setAlign(Align across, Align upright = Align::Middle);
  void setLineSpace(float);

  Size size() const override;
  void setSize(Size box) override;                         // 0, 0: as large as its text again
  Size textSize() const { return layout().size(); }        // what the letters take, also inside a box
  bool shortened() const;
  const TextLayout& layout() const;

 protected:
  Label(const Label&) = default;
  NodePtr clone() const override { return NodePtr(new Label(*this)); }
  void draw(Canvas&) override;

 private:
  void changed();
  void lay(std::string_view text, float size) const;
  bool fits() const;

  std::string text_;
  TextStyle style_;
  Fit fit = Fit::Wrap;
  Align across = Align::Left, upright = Align::Middle;
  float lineSpace = 0;
  mutable bool stale = true, shortened_ = false;
  mutable TextLayout layout_;
};
