#include "engine/ui/label.h"

#include <bit>

namespace {
constexpr float kSmallest = 0.6f;                          // of the letters' own size: below it nobody can read them
}

Label::Label(std::string_view text, const TextStyle& style) : TextNode(Align::Middle), text_(text), style_(style) {}

void Label::setText(std::string_view text) {
  if (text_ == text) return;
  text_ = text;
  changed();
}

void Label::setStyle(const TextStyle& style) {
  if (style_ == style) return;
  style_ = style;
  changed();
}

void Label::setFit(Fit how) {
  if (fit == how) return;
  fit = how;
  changed();
}

void Label::setLike(std::string_view text) {
  if (like == text) return;
  like = text;
  changed();
}

bool Label::shortened() const {
  layout();
  return shortened_;
}

void Label::lay(TextLayout& layout, Size box) const {
  TextStyle style = style_;
  const auto set = [&](std::string text) {
    std::vector<TextRun> runs(1);
    runs[0].text = std::move(text);
    runs[0].style = style;
    layout.set(std::move(runs), options(fit == Fit::Wrap ? box.width : 0));
  };
  const auto fits = [&] {
    const Size own = layout.size();
    return (box.width <= 0 || own.width <= box.width + 0.5f) && (box.height <= 0 || own.height <= box.height + 0.5f);
  };
  shortened_ = false;
  const float least = fit == Fit::Shorten ? style.size : std::floor(style.size * kSmallest);
  const auto widthOfLike = [&] {
    layout.set({{.text = like, .style = style}}, options(0));
    return layout.size().width;
  };
  if (!like.empty() && box.width > 0)
    while (style.size > least && widthOfLike() > box.width + 0.5f) style.size = std::max(least, style.size - 1);
  set(text_);
  float whole = style.size;                                // the largest letters that have room; smaller ones may keep their words whole as well
  while (style.size > least && (!fits() || layout.cutsWord())) {
    if (!fits()) whole = style.size - 1;
    style.size = std::max(least, style.size - 1);
    set(text_);
  }
  if (fits() && layout.cutsWord()) {
    style.size = std::max(least, whole);
    set(text_);
  }
  share_ = style.size / style_.size;
  if (fits()) return;

  shortened_ = true;
  const std::vector<TextLayout::Sign> signs = layout.signs();
  const auto keep = [&](size_t count) { set(text_.substr(0, signs[count].first) + "…"); };
  size_t most = 0;                                         // signs that have room beside the dots
  for (size_t step = std::bit_floor(signs.size()); step > 0; step /= 2) {
    if (most + step >= signs.size()) continue;
    keep(most + step);
    if (fits()) most += step;
  }
  keep(most);
}
