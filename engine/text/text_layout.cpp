#include "engine/text/text_layout.h"

#include "engine/draw/canvas.h"
#include "engine/signs.h"
#include "engine/text/glyphs.h"

namespace {

// Of a letter of size 1. The same for all faces, so that mixed texts stand level, with Chinese letters right in the middle.
constexpr float kAscent = 0.98f, kDescent = 0.22f;
constexpr std::string_view kHardSpace = "\u00a0";          // no line ends there
constexpr char32_t kJoiner = 0x200d;                       // makes one emoji of two
constexpr float kHead = 0.8f, kFoot = -0.06f;              // between them letters change their colour
constexpr float kEnough = 0.01f;                           // sums of widths are not exact
// What other players write may be anything, and a pile of accents takes ages to shape. More than that is left out.
constexpr int kMostSigns = 20'000;
constexpr size_t kMostMarks = 16, kMostShaped = 2'000;     // on a letter; letters at once

Color between(Color from, Color to, float share) {
  const auto mix = [&](uint8_t a, uint8_t b) {
    return static_cast<uint8_t>(std::lround(static_cast<float>(a) + static_cast<float>(b - a) * std::clamp(share, 0.f, 1.f)));
  };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue)};
}

// Puts the lines one below the other; widths: of each. The answer is the room that all of them take.
Size stack(std::vector<TextLayout::Sign>& signs, const std::vector<float>& widths, const TextLayout::Options& options) {
  Size size{widths.empty() ? 0 : std::ranges::max(widths), 0};
  std::vector<float> heights(widths.size()), tops(widths.size());
  for (const TextLayout::Sign& sign : signs) heights[sign.line] = std::max(heights[sign.line], sign.box.height);
  for (size_t line = 0; line < widths.size(); ++line) {
    if (line > 0) size.height += options.lineSpace;
    tops[line] = size.height;
    size.height += heights[line];
  }
  for (TextLayout::Sign& sign : signs) {
    sign.box.x += (size.width - widths[sign.line]) * shareBefore(options.align);
    sign.box.y = tops[sign.line] + (heights[sign.line] - sign.box.height) / 2;
  }
  return size;
}

}  // namespace

float lineHeight(const TextStyle& style) { return style.size * (kAscent + kDescent); }

void TextLayout::set(std::vector<TextRun> runs, const Options& options) {
  runs_ = std::move(runs);
  signs_.clear();
  glyphs.clear();
  madeFor = 0;
  for (int run = 0; run < static_cast<int>(runs_.size()); ++run) measure(run);
  if (options.downwards)
    breakColumns(options);
  else
    breakLines(options);
}

// Lines whose signs are as wide as they are high, turned by a quarter.
void TextLayout::breakColumns(const Options& options) {
  for (Sign& sign : signs_) {
    std::swap(sign.box.width, sign.box.height);
    if (endsLine(sign)) sign.box = {0, 0, 0, runs_[sign.run].style.size};
  }
  breakLines(options);
  for (Sign& sign : signs_) sign.box = {size_.height - sign.box.y - sign.box.height, sign.box.x, sign.box.height, sign.box.width};
  size_ = {size_.height, size_.width};
}

void TextLayout::measure(int index) {
  const TextRun& run = runs_[index];
  if (run.node) {
    signs_.push_back({.run = index, .box = {0, 0, run.nodeSize.width, run.nodeSize.height}});
    return;
  }
  const float height = lineHeight(run.style);
  const size_t firstSign = signs_.size();
  for (size_t at = 0; at < run.text.size() && count() < kMostSigns;) {
    size_t first = at;
    const char32_t letterSign = takeSign(run.text, at);
    const Letter& letter = letterOf(run.style.font, letterSign);
    if (letter.kind != Letter::Kind::Plain) {
      if (letter.kind == Letter::Kind::Joined && signs_.size() > firstSign && !endsLine(signs_.back())) {
        first = signs_.back().first;                       // it changes the letter before it
        signs_.pop_back();
        if (!glyphs.empty() && glyphs.back().sign == count()) glyphs.pop_back();
      }
      at = measureShaped(index, first);
      continue;
    }
    if (letter.advance > 0) glyphs.push_back({.glyph = letter.glyph, .face = letter.face, .sign = count()});
    signs_.push_back({.run = index,
                      .first = static_cast<int>(first),
                      .bytes = static_cast<int>(at - first),
                      .box = {0, 0, letter.advance * run.style.size, height}});
  }
}

// From the first letter that takes part to the last one; gives the place after it.
size_t TextLayout::measureShaped(int index, size_t at) {
  const TextRun& run = runs_[index];
  const float size = run.style.size;
  std::u32string letters;
  std::vector<int> places;
  uint16_t face = 0;
  size_t marks = 0;                                        // since the last letter
  while (at < run.text.size() && letters.size() < kMostShaped) {
    size_t next = at;
    const char32_t sign = takeSign(run.text, next);
    const Letter& letter = letterOf(run.style.font, sign);
    const bool follows = letter.kind == Letter::Kind::Joined || (letter.kind == Letter::Kind::Shaped && letter.face == face);
    if (!letters.empty() && !follows && letters.back() != kJoiner) break;
    if (letters.empty()) face = letter.face;
    marks = letter.kind == Letter::Kind::Joined ? marks + 1 : 0;
    if (marks <= kMostMarks) {
      letters += sign;
      places.push_back(static_cast<int>(at));
    }
    at = next;
  }
  places.push_back(static_cast<int>(at));

  std::vector<ShapedGlyph> shaped = shape(run.style.font, letters);
  if (shaped.empty()) shaped.emplace_back();
  std::vector<int> starts{static_cast<int>(letters.size())};
  for (const ShapedGlyph& glyph : shaped) starts.push_back(glyph.sign);
  std::ranges::sort(starts);
  int last = -1;
  for (const ShapedGlyph& glyph : shaped) {
    if (std::exchange(last, glyph.sign) != glyph.sign) {
      const int first = places[glyph.sign], end = places[*std::ranges::upper_bound(starts, glyph.sign)];
      signs_.push_back({.run = index, .first = first, .bytes = end - first, .box = {0, 0, 0, lineHeight(run.style)}});
    }
    Sign& sign = signs_.back();
    glyphs.push_back({.glyph = glyph.glyph, .face = glyph.face, .sign = count() - 1, .pen = {sign.box.width + glyph.by.x * size, glyph.by.y * size}});
    sign.box.width += glyph.advance * size;
  }
  return at;
}

bool TextLayout::inWord(const Sign& sign) const {
  if (runs_[sign.run].node) return true;
  const char first = runs_[sign.run].text[sign.first];
  return first > 0 ? first != ' ' : text(sign) == kHardSpace;
}

bool TextLayout::endsPhrase(const Sign& sign) const { return isOneOf(sign, " ， 。 、 ； ： ？ ！ … ） 》 」 』 】 ” ’ , ; : ? ! ) "); }
bool TextLayout::beginsPhrase(const Sign& sign) const { return isOneOf(sign, " （ 《 「 『 【 “ ‘ "); }
bool TextLayout::isOneOf(const Sign& sign, std::string_view marks) const {
  return !runs_[sign.run].node && marks.find(fmt::format(" {} ", text(sign))) != marks.npos;
}

void TextLayout::breakLines(const Options& options) {
  cutsWord_ = false;
  std::vector<float> widths;                               // of each line
  int begin = 0;                                           // of the line that is being filled
  float width = 0;
  const auto gap = [&](int sign) { return runs_[signs_[sign].run].style.spacing; };
  const auto close = [&](int end) {
    for (int i = begin; i < end; ++i) signs_[i].line = static_cast<int>(widths.size());
    widths.push_back(width);
    begin = end;
    width = 0;
  };
  const auto put = [&](int sign) {
    if (sign > begin) width += gap(sign - 1);
    signs_[sign].box.x = width;
    width += signs_[sign].box.width;
  };
  const auto isSpace = [&](int sign) { return !runs_[signs_[sign].run].node && text(signs_[sign]) == " "; };
  const auto trim = [&](int end) {                         // spaces at the end of a line take no room
    while (end > begin && isSpace(end - 1)) --end;
    width = end > begin ? signs_[end - 1].box.x + signs_[end - 1].box.width : 0;
  };
  // A letter or a short word alone in the last line of a paragraph looks lost: what stands before it goes along, unless that stands alone as well.
  const auto wordBefore = [&] {                            // where it begins; the line itself where there is none
    if (!inWord(signs_[begin])) return inWord(signs_[begin - 1]) || isSpace(begin - 1) || endsPhrase(signs_[begin - 1]) ? begin : begin - 1;
    int first = begin;
    while (first > 0 && isSpace(first - 1)) --first;
    if (first == begin) return begin;
    while (first > 0 && inWord(signs_[first - 1]) && !endsLine(signs_[first - 1])) --first;
    return first;
  };
  const auto isLost = [&](int end) {
    constexpr float kShort = 0.2f;                         // of the line
    if (inWord(signs_[begin]) && width > options.width * kShort) return false;
    for (int i = begin + 1; i < end; ++i)
      if (inWord(signs_[begin]) ? !inWord(signs_[i]) : !endsPhrase(signs_[i]) && !isOneOf(signs_[i], " ! ? . , : ; ) \n ")) return false;
    return true;
  };
  const auto keepCompany = [&](int end) {
    if (begin < 2 || begin == end || endsLine(signs_[begin - 1]) || !isLost(end)) return;
    const int first = wordBefore();
    if (first == begin || signs_[first].box.x <= 0 || beginsPhrase(signs_[first - 1])) return;
    const Sign& last = signs_[begin - 1];
    if (last.box.x + last.box.width - signs_[first].box.x + gap(begin - 1) + width > options.width) return;
    int rest = first;
    while (rest > 1 && isSpace(rest - 1)) --rest;
    widths.back() = signs_[rest - 1].box.x + signs_[rest - 1].box.width;
    width = 0;
    begin = first;
    for (int moved = begin; moved < end; ++moved) put(moved);
  };
  for (int i = 0; i < count(); ++i) {
    const bool feed = endsLine(signs_[i]);
    while (options.width > 0 && i > begin && !feed && !isSpace(i) && width + gap(i - 1) + signs_[i].box.width > options.width + kEnough) {
      int word = i;                                        // the last word goes along to the new line
      while (word > begin && (inWord(signs_[word - 1]) || endsPhrase(signs_[word]) || beginsPhrase(signs_[word - 1]))) --word;
      if (word == begin) {                                 // longer than a line: it is cut
        cutsWord_ = cutsWord_ || (inWord(signs_[i - 1]) && inWord(signs_[i]));
        word = i;
      }
      trim(word);
      close(word);
      for (int moved = word; moved < i; ++moved) put(moved);
    }
    put(i);
    if (!feed) continue;
    keepCompany(i + 1);
    close(i + 1);
  }
  if (options.width > 0 && width > options.width + kEnough) trim(count());
  keepCompany(count());
  if (begin < count()) close(count());

  lines_ = static_cast<int>(widths.size());
  size_ = stack(signs_, widths, options);
}

const TextLayout::Sign* TextLayout::signAt(Point at) const {
  const auto found = std::ranges::find_if(signs_, [&](const Sign& sign) { return sign.box.contains(at); });
  return found == signs_.end() ? nullptr : &*found;
}

void TextLayout::underline(Canvas& canvas, Point upperLeft, int index, float alpha) const {
  const Sign& sign = signs_[index];
  const float thick = std::max(1.f, canvas.pixel());       // thinner lines fall between the pixels
  canvas.rectangle({upperLeft.x + sign.box.x, upperLeft.y - sign.box.y - sign.box.height, sign.box.width, thick}, runs_[sign.run].style.color, alpha);
}

void TextLayout::findImages(float pixels) const {
  madeFor = pixels;
  for (const Glyph& glyph : glyphs) {
    const TextStyle& style = runs_[signs_[glyph.sign].run].style;
    glyph.image = &glyphImage(glyph.face, glyph.glyph, style.size * pixels, 0);
    glyph.outline = style.outlineWidth > 0 ? &glyphImage(glyph.face, glyph.glyph, style.size * pixels, style.outlineWidth * pixels) : nullptr;
  }
}

// Letters that grow or shrink would need new images at every drawing, so a few sizes serve them all until they rest.
// What moves at every second update stands for one drawing in between, so that rest is only sure after two.
float TextLayout::sizeOfImages(float scale) const {
  const bool rests = drawnAt == 0 || drawnAt == scale, restedBefore = std::exchange(rested, rests);
  drawnAt = scale;
  if (std::abs(scale - 1) < 0.001f) return 1;
  if (rests && restedBefore) return scale;
  return std::clamp(std::exp2(std::ceil(std::log2(scale) * 2 - 0.01f) / 2), 0.25f, 4.f);
}

void TextLayout::draw(Canvas& canvas, Point upperLeft, Shown shown) const {
  const Affine at = canvas.at;
  const float scale = std::min(std::hypot(at.a, at.b), std::hypot(at.c, at.d)), screen = canvas.pixelsPerPoint();   // pressed flat it has no gaps
  const float around = 10 + size_.height / 2;              // outlines, shadows and strokes that swing out
  const Rect room{upperLeft.x - around, upperLeft.y - size_.height - around, size_.width + 2 * around, size_.height + 2 * around};
  if (glyphs.empty() || scale <= 0 || screen <= 0 || !canvas.reaches(room)) return;
  const float step = sizeOfImages(scale), pixels = screen * step;
  if (const uint32_t now = glyphAge(); std::exchange(age, now) != now || madeFor != pixels) findImages(pixels);

  constexpr float kNear = 0.001f;
  const bool upright = at.b == 0 && at.c == 0 && at.a > 0 && std::abs(at.a - step) < kNear && std::abs(at.d - step) < kNear;
  if (upright) canvas.at = {1 / screen, 0, 0, 1 / screen, 0, 0};              // each pixel of a glyph meets one of the screen
  const auto put = [&](const Glyph& glyph, const GlyphImage& image, Point by, Color color, Color lower, float alpha) {
    image.used = Atlas::drawing;
    if (image.spot.width == 0) return;
    const Sign& sign = signs_[glyph.sign];
    Point pen{upperLeft.x + sign.box.x + glyph.pen.x + by.x, upperLeft.y - sign.box.y - runs_[sign.run].style.size * kAscent + glyph.pen.y + by.y};
    float unit = 1 / pixels;
    if (upright) {
      pen = at(pen);
      pen = {std::round(pen.x * screen), std::round(pen.y * screen)};
      unit = 1;
    }
    const float width = static_cast<float>(image.spot.width) * unit, height = static_cast<float>(image.spot.height) * unit;
    const Rect box{pen.x + static_cast<float>(image.left) * unit, pen.y + static_cast<float>(image.top) * unit - height, width, height};
    if (image.colored) return canvas.spot(image.spot, box, kWhite, alpha);
    if (color == lower) return canvas.spot(image.spot, box, color, alpha);
    const auto shade = [&](int above) {
      return between(color, lower, (kHead - static_cast<float>(above) / (runs_[sign.run].style.size * pixels)) / (kHead - kFoot));
    };
    canvas.spot(image.spot, box, shade(image.top), shade(image.top - image.spot.height), alpha);
  };
  enum Layer { Shadows, Outlines, Letters };               // each lies below all of the next
  const auto has = [&](Layer layer) {
    return layer == Letters || std::ranges::any_of(runs_, [layer](const TextRun& run) {
             return layer == Shadows ? run.style.shadowBy != Point{} : run.style.outlineWidth > 0;
           });
  };
  const bool whole = shown.at(count()) >= 1;
  for (const Layer layer : {Shadows, Outlines, Letters}) {
    if (!has(layer)) continue;
    for (const Glyph& glyph : glyphs) {
      const TextStyle& style = runs_[signs_[glyph.sign].run].style;
      const float alpha = static_cast<float>(style.opacity) / 255 * (whole ? 1 : shown.at(glyph.sign));
      if (alpha <= 0) continue;
      if (layer == Shadows && style.shadowBy != Point{} && !glyph.image->colored)
        put(glyph, glyph.outline ? *glyph.outline : *glyph.image, style.shadowBy, style.shadow, style.shadow, alpha);
      if (layer == Outlines && glyph.outline) put(glyph, *glyph.outline, {}, style.outline, style.outline, alpha);
      if (layer == Letters) put(glyph, *glyph.image, {}, style.color, style.lower.value_or(style.color), alpha);
    }
  }
  canvas.at = at;
}
