#include "game/ui/runs.h"

#include "engine/animation.h"
#include "engine/ui/image.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "game/core/rows.h"

namespace {

constexpr std::string_view kWritten = "written";           // the name of a text that write() has made
constexpr float kSmallest = 16;

Runs split(std::string_view text, float size, std::initializer_list<Color> colors) {
  Runs all;
  for (const std::string& part : fields(text)) {
    const size_t place = all.size() < colors.size() ? all.size() : 0;
    const Color color = colors.size() ? *(colors.begin() + place) : kBlack;
    if (part == "\\n")
      all.push_back({.text = "\n"});
    else
      all.push_back(RTE(part, size, color));
  }
  return all;
}

void shrink(RichText& text, Size room) {                   // one pass, by the areas
  const Size taken = text.textSize();
  if (taken.width * taken.height <= room.width * room.height) return;
  text.shrink(room.width * room.height / (taken.width * taken.height), kSmallest);
}

void link(RichText& text, const Runs& runs) {
  for (size_t run = 0; run < runs.size(); ++run) {
    if (!runs[run].tap) continue;
    const auto tag = static_cast<int64_t>(run + 1);        // as textRuns() numbers them
    text.onLink(tag, runs[run].tap, runs[run].takes);
    text.underline(text.partOf(tag));
  }
}

std::shared_ptr<RichText> renew(Widget panel, const Runs& runs, float lineSpace) {
  const NodePtr here = panel.node();
  if (!here) return nullptr;
  if (const NodePtr old = here->child(kWritten)) old->remove();
  const auto text = make<RichText>(textRuns(runs));
  text->setName(kWritten);
  text->setOrder(10);
  text->setLineSpace(lineSpace);
  text->setSize({here->size().width, 0});
  here->add(text);
  return text;
}

}  // namespace

Runs operator+(Runs first, const Runs& more) {
  first.insert(first.end(), more.begin(), more.end());
  return first;
}

Run RTE(std::string_view text, float size, Color color, Color outline, float outlineWidth) {
  return {.text = std::string(text), .color = color, .size = size, .outline = outline, .outlineWidth = outlineWidth};
}

Run RIE(std::string_view picture, float scale) {
  const auto image = make<Image>(picture);
  image->setScale(scale);
  return {.node = image};
}

Run RIE(std::string_view picture, Size size) {
  const auto image = make<Image>(picture);
  image->setKeepsSize(true);
  image->setSize(size);
  return {.node = image};
}

Run RAE(std::string_view name, float scale, std::string_view movement, Point anchor) {
  const AnimationPtr animation = Animation::of(name);
  if (!animation) return {};
  animation->setAnchor(anchor);
  animation->setScale(scale);
  animation->play(movement);
  return {.node = animation};
}

Runs runs(std::string_view source, std::initializer_list<Color> colors, std::initializer_list<Json> values, float size) {
  Runs all = split(tr(source), size, colors);
  for (Run& run : all) run.text = fill(run.text, values);
  return all;
}

Runs placed(std::string_view source, std::initializer_list<Color> colors, const std::vector<Runs>& values, float size) {
  Runs all;
  for (const Run& run : split(tr(source), size, colors)) {
    const std::string& text = run.text;
    size_t written = 0;
    const auto writeTo = [&](size_t end) {
      if (end > written) {
        all.push_back(run);
        all.back().text = text.substr(written, end - written);
      }
    };
    for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
      const size_t place = open + 2 < text.size() && text[open + 2] == '}' ? static_cast<size_t>(text[open + 1] - '1') : values.size();
      if (place >= values.size()) continue;
      writeTo(open);
      all = std::move(all) + values[place];
      written = open + 3;
    }
    writeTo(text.size());
  }
  return all;
}

std::vector<TextRun> textRuns(const Runs& runs) {
  std::vector<TextRun> all;
  for (const Run& run : runs) {
    TextRun next{.text = run.text, .tag = run.tap ? static_cast<int64_t>(all.size() + 1) : 0, .node = run.node};
    if (run.node) next.nodeSize = {run.node->box().width, run.node->box().height};
    next.style.color = run.color;
    next.style.size = run.size;
    next.style.outline = run.outline;
    next.style.outlineWidth = run.outlineWidth;
    all.push_back(std::move(next));
  }
  return all;
}

std::string plain(const Runs& runs) {
  std::string text;
  for (const Run& run : runs) text += run.text;
  return text;
}

std::shared_ptr<RichText> write(Widget panel, const Runs& runs, Stand stand) {
  const auto text = renew(panel, runs, stand.lineSpace);
  if (!text) return nullptr;
  const Size room = panel.size();
  if (stand.shrink) shrink(*text, room);
  link(*text, runs);
  const Size taken = text->textSize();
  text->setAlign(stand.lines);
  text->setPosition(
      {(room.width - taken.width) * stand.x - text->corner().x, (room.height - taken.height) * stand.y - (text->size().height - taken.height)});
  return text;
}

std::shared_ptr<RichText> writeScrolling(Widget scroll, const Runs& runs) {
  const auto text = renew(scroll, runs, 0);
  if (!text) return nullptr;
  link(*text, runs);
  text->setSlot({.y = Side::Top});
  constexpr float kTails = 3;                              // of letters as "g" reach below the last line
  const Size taken = text->textSize();
  if (const auto view = scroll.as<ScrollView>()) view->setContentSize({taken.width, taken.height + kTails});
  return text;
}

Runs oneLine(const Runs& runs, float width) {
  constexpr float kWidest = 10000, kSign = 0.55f;          // an ASCII sign of a text of size 1
  Runs line;
  for (const Run& run : runs) {
    line.push_back(run);
    line.back().text = getShortName(run.text, std::numeric_limits<int>::max());
    const float taken = textSize({line.back()}, kWidest).width;
    if (taken > width) {
      const std::string text = line.back().text;           // without Chinese, it says itself how wide its signs are
      const bool isLatin = !text.empty() && std::ranges::none_of(text, [](char letter) { return static_cast<uint8_t>(letter) >= 0x80; });
      const float sign = isLatin ? taken / static_cast<float>(text.size()) : run.size * kSign;
      int most = static_cast<int>(width / sign);
      do line.back().text = getShortName(text, most--);
      while (isLatin && most > 0 && textSize({line.back()}, kWidest).width > width);
      break;
    }
    width -= taken;
  }
  return line;
}

Size textSize(const Runs& runs, float width, float lineSpace) {
  TextLayout layout;
  layout.set(textRuns(runs), {.width = width, .lineSpace = lineSpace});
  return layout.size();
}
