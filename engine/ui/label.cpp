#include "engine/ui/label.h"

#include <bit>

#include "engine/draw/canvas.h"

namespace {
constexpr float kSmallest = 0.6f;  // of the letters' own size: below it nobody can read them
}

Label::Label(std::string_view text, const TextStyle& style) : text_(text), style_(style) {}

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

void Label::setAlign(Align newAcross, Align newUpright) {
  if (across == newAcross && upright == newUpright) return;
  across = newAcross, upright = newUpright;
  changed();
}

void Label::setLineSpace(float space) {
  if (lineSpace == space) return;
  lineSpace = space;
  changed();
}

void Label::setSize(Size box) {
  if (Node::size() == box) return;
  stale = true;
  Node::setSize(box);
}

void Label::changed() {
  stale = true;
  const Size box = Node::size();
  if (parent() && (box.width <= 0 || box.height <= 0)) parent()->needLayout();
  redraw();
}

Size Label::size() const {
  const Size box = Node::size();
  if (box.width > 0 && box.height > 0) return box;
  const Size own = textSize();
  return {box.width > 0 ? box.width : own.width, box.height > 0 ? box.height : own.height};
}

bool Label::shortened() const {
  layout();
  return shortened_;
}

void Label::lay(std::string_view text, float size) const {
  TextRun run{.text = std::string(text), .style = style_};
  run.style.size = size;
  std::vector<TextRun> runs;
  runs.push_back(std::move(run));
  layout_.set(std::move(runs), {.width = fit == Fit::Wrap ? Node::size().width : 0, .align = across, .lineSpace = lineSpace});
}

bool Label::fits() const {
  const Size box = Node::size(), own = layout_.size();
  return (box.width <= 0 || own.width <= box.width + 0.5f) && (box.height <= 0 || own.height <= box.height + 0.5f);
}

const TextLayout& Label::layout() const {
  if (!stale) return layout_;
  stale = shortened_ = false;
  float size = style_.size;
  lay(text_, size);
  if (fit != Fit::Shorten) {
    const float least = std::floor(size * kSmallest);
    while (!fits() && size > least) lay(text_, size = std::max(least, size - 1));
  }
  if (fits()) return layout_;

  shortened_ = true;
  const std::vector<TextLayout::Sign> signs = layout_.signs();
  const auto keep = [&](size_t count) { lay(text_.substr(0, signs[count].first) + "…", size); };
  size_t most = 0;  // signs that have room beside the dots
  for (size_t step = std::bit_floor(signs.size()); step > 0; step /= 2) {
    if (most + step >= signs.size()) continue;
    keep(most + step);
    if (fits()) most += step;
  }
  keep(most);
  return layout_;
}

void Label::draw(Canvas& canvas) {
  const Size box = size(), own = textSize();
  const auto share = [](Align align) { return align == Align::Left ? 0.f : align == Align::Middle ? 0.5f : 1.f; };
  layout_.draw(canvas, {(box.width - own.width) * share(across), (box.height - own.height) * share(upright) + own.height});
}
