#pragma once
#include <string>
#include <string_view>

#include "engine/text/text_node.h"

// How a text keeps within its box. What still has no room is cut off with "…".
enum class Fit : uint8_t {
  Wrap,                                                    // breaks its lines, then shrinks, also to keep a word whole
  Shrink,                                                  // stays on its lines, with smaller letters
  Shorten,                                                 // keeps its letters
};

// A text of one look.
class Label : public TextNode {
 public:
  explicit Label(std::string_view text = {}, const TextStyle& = {});
  const std::string& text() const { return text_; }
  const TextStyle& style() const { return style_; }
  void setText(std::string_view);
  void setStyle(const TextStyle&);
  void setFit(Fit);
  void setLike(std::string_view);                          // letters no larger than this text would have on one line: neighbours look alike
  bool shortened() const;

 protected:
  Label(const Label&) = default;
  NodePtr clone() const override { return NodePtr(new Label(*this)); }
  void lay(TextLayout&, Size box) const override;

 private:
  std::string text_, like;
  TextStyle style_;
  Fit fit = Fit::Wrap;
  mutable bool shortened_ = false;
};
