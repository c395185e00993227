// Pictures without a graphics card: the processor fills the pixels, which takes a fraction of what OpenGL takes it.
#include <pixman.h>
#ifdef __SSE2__                                            // elsewhere pixman turns pictures as well
#include <emmintrin.h>
#endif

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <cstring>
#include <mutex>
#include <span>
#include <thread>
#include <utility>

#include "engine/draw/filler.h"
#include "engine/draw/stretch.h"

namespace {
struct Free {
  void operator()(pixman_image_t* image) const { pixman_image_unref(image); }
};
using Image = std::unique_ptr<pixman_image_t, Free>;

// Here blue comes first, as windows take it and pixman is fastest. So "rgba" is a name only.
Image imageOf(uint32_t* pixels, int width, int height, int pitch) {
  return Image(pixman_image_create_bits(PIXMAN_a8r8g8b8, width, height, pixels, pitch * static_cast<int>(sizeof(uint32_t))));
}
Image imageOf(Pixels& all) { return imageOf(all.rgba.data(), all.width, all.height, all.width); }

void exchangeRedAndBlue(std::span<uint32_t> pixels) {
  for (uint32_t& pixel : pixels) pixel = (pixel & 0xff00ff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
}

Image imageOf(const std::array<int, 4>& color) {           // 0 to 255, blue first
  const auto wide = [&](size_t part) { return static_cast<uint16_t>(color[part] * 257); };
  const pixman_color_t all{wide(2), wide(1), wide(0), wide(3)};
  return Image(pixman_image_create_solid_fill(&all));
}

Pixels empty(int width, int height) { return {width, height, std::vector<uint32_t>(static_cast<size_t>(width) * static_cast<size_t>(height))}; }

struct Box {                                               // pixels, from the upper left
  int left, top, right, bottom;
  bool isEmpty() const { return left >= right || top >= bottom; }
  int width() const { return right - left; }
  int height() const { return bottom - top; }
};

struct Way {
  int right = 0, down = 0;
};
Box operator+(const Box& box, Way by) { return {box.left + by.right, box.top + by.down, box.right + by.right, box.bottom + by.down}; }

Box shared(const Box& a, const Box& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

Box around(const Box& a, const Box& b) {
  return a.isEmpty() ? b : Box{std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

// A pixel belongs to a face that holds its centre.
int column(float x) { return static_cast<int>(std::ceil(x - 0.5f)); }
int row(float y) { return static_cast<int>(std::floor(y + 0.5f)); }

constexpr size_t kBrushes = 4;                             // that fill a large picture together, each on a core of its own

// Pixels of the atlas, as they are and, once something is drawn from them so, in half their size.
class Sheet {
 public:
  Sheet(const AtlasSpot& itsPlace, std::vector<uint32_t> pixels) : place(itsPlace), whole{place.width, place.height, std::move(pixels)} {}
  void grow(int height) {
    if (whole.height == height) return;
    place.height = static_cast<uint16_t>(whole.height = height);
    whole.rgba.resize(static_cast<size_t>(whole.width) * static_cast<size_t>(height));
    half = {};
    images = {};
  }
  void write(const AtlasSpot& spot, const std::vector<uint32_t>& pixels) {
    auto from = pixels.begin();
    for (int y = spot.y; y < spot.y + spot.height; ++y, from += spot.width)
      std::copy_n(from, spot.width, whole.rgba.begin() + static_cast<ptrdiff_t>(y) * whole.width + spot.x);
    half = {};
    for (auto& its : images) its[1] = nullptr;
  }
  Pixels& pixels(bool small) {
    if (!small) return whole;
    static std::mutex halving;
    const std::scoped_lock lock(halving);
    if (half.width == 0) half = halved(whole);
    return half;
  }
  pixman_image_t* image(size_t brush, bool small) {        // each has its own, for it tells the image how to lie
    Image& its = images[brush][small];
    if (!its) its = imageOf(pixels(small));
    return its.get();
  }
  bool overlaps(const AtlasSpot& spot) const {
    return place.x < spot.x + spot.width && spot.x < place.x + place.width && place.y < spot.y + spot.height && spot.y < place.y + place.height;
  }

  AtlasSpot place;

 private:
  Pixels whole, half;
  std::array<std::array<Image, 2>, kBrushes> images{};
};
using Pages = std::vector<std::vector<Sheet>>;             // each picture for itself, for common ones would be half empty

class Memory : public Filler::Target {
 public:
  Memory(int itsWidth, int itsHeight)
      : width(itsWidth), height(itsHeight), pitch(itsWidth), size(static_cast<ptrdiff_t>(itsWidth) * itsHeight), spare(size / 16),
        own(static_cast<size_t>(size + 2 * spare)), first(own.data() + spare) {}
  explicit Memory(const Pane& window) : width(window.width), height(window.height), pitch(window.pitch), first(window.pixels) {}

  const Pixels& read() override {
    copy = {width, height, {}};
    for (int y = 0; y < height; ++y) copy.rgba.insert(copy.rgba.end(), at(0, y), at(width, y));
    exchangeRedAndBlue(copy.rgba);
    return copy;
  }
  bool canMove() const override { return true; }
  // Mostly it begins elsewhere, and all stays where it is. What comes into sight then is drawn anew.
  void move(int right, int up) override {
    const ptrdiff_t by = static_cast<ptrdiff_t>(up) * pitch - right, place = first - own.data() + by;
    if (place >= 0 && place <= 2 * spare) {
      first += by;
      return;
    }
    uint32_t* const middle = own.data() + spare;
    if (const ptrdiff_t kept = size - std::abs(by); kept > 0)
      std::memmove(middle + std::max<ptrdiff_t>(-by, 0), first + std::max<ptrdiff_t>(by, 0), static_cast<size_t>(kept) * sizeof(uint32_t));
    first = middle;
  }
  uint32_t* at(int x, int y) const { return first + static_cast<ptrdiff_t>(y) * pitch + x; }
  Image image() const { return imageOf(first, width, height, pitch); }

  const int width, height, pitch;

 private:
  const ptrdiff_t size = 0, spare = 0;                     // pixels; to begin so many earlier or later
  std::vector<uint32_t> own;                               // unless they are those of a window
  uint32_t* first;
  Pixels copy;                                             // for who reads them
};

enum Value { U, V, Blue, Green, Red, Alpha, kValues };     // that a face shows: where in the page, and the colour that it is multiplied by

struct Corner {
  float x, y;                                              // pixels, from the upper left
  std::array<float, kValues> values;                       // pixels of the page; 0 to 256
};

// How a value changes over a face, in 65536ths: whole numbers, so that a part of it looks as all of it does.
struct Even {
  int64_t start, x, y;                                     // at the upper left of its box, for a pixel to the right, for one down
  int64_t at(int column, int row) const { return start + x * column + y * row + (x + y) / 2; }
};

struct Face {                                              // convex
  std::vector<Corner> corners;
  std::array<Point, kValues> slopes{};
  uint16_t page = 0, look = 0;

  // From its first three corners.
  bool measure() {
    const Corner &a = corners[0], &b = corners[1], &c = corners[2];
    const float x1 = b.x - a.x, y1 = b.y - a.y, x2 = c.x - a.x, y2 = c.y - a.y, area = x1 * y2 - x2 * y1;
    if (!(std::abs(area) > 1e-4f)) return false;
    for (size_t i = 0; i < kValues; ++i) {
      const float first = b.values[i] - a.values[i], second = c.values[i] - a.values[i];
      slopes[i] = {(first * y2 - second * y1) / area, (second * x1 - first * x2) / area};
    }
    return true;
  }
  float valueAt(size_t i, float x, float y) const {
    return corners[0].values[i] + slopes[i].x * (x - corners[0].x) + slopes[i].y * (y - corners[0].y);
  }
  bool goesOnTo(const Corner& next) const {
    constexpr float kNear[] = {0.1f, 0.1f, 2, 2, 2, 2};
    for (size_t i = 0; i < kValues; ++i)
      if (std::abs(valueAt(i, next.x, next.y) - next.values[i]) > kNear[i]) return false;
    return true;
  }
  bool isEven(Value from, Value to) const {                // the same everywhere
    return std::all_of(slopes.begin() + from, slopes.begin() + to + 1, [](Point slope) { return slope == Point{}; });
  }
  // The lines that it meets between two columns: few of a long slanting one.
  std::pair<int, int> lines(int from, int to) const {
    const auto left = static_cast<float>(from), right = static_cast<float>(to);
    float top = 1e9f, bottom = -1e9f;
    for (size_t i = 0; i < corners.size(); ++i) {
      const Corner *a = &corners[i], *b = &corners[(i + 1) % corners.size()];
      if (a->x > b->x) std::swap(a, b);
      if (b->x < left || a->x > right) continue;
      const float slope = b->x > a->x ? (b->y - a->y) / (b->x - a->x) : 0;
      for (const float y : {a->x < left ? a->y + slope * (left - a->x) : a->y, b->x > right ? b->y + slope * (right - b->x) : b->y}) {
        top = std::min(top, y);
        bottom = std::max(bottom, y);
      }
    }
    return {static_cast<int>(std::floor(top)) - 1, static_cast<int>(std::ceil(bottom)) + 1};
  }
  // The columns whose centres it holds.
  std::pair<int, int> reach(int line) const {
    const float y = static_cast<float>(line) + 0.5f;
    float left = 1e9f, right = -1e9f;
    for (size_t i = 0; i < corners.size(); ++i) {
      const Corner *upper = &corners[i], *lower = &corners[(i + 1) % corners.size()];
      if (upper->y > lower->y) std::swap(upper, lower);
      if (!(upper->y < y && y <= lower->y)) continue;
      const float x = upper->x + (lower->x - upper->x) * (y - upper->y) / (lower->y - upper->y);
      left = std::min(left, x);
      right = std::max(right, x);
    }
    return {column(left), column(right)};
  }
};

using Values = std::array<Even, kValues>;

uint32_t product(uint32_t pixel, const std::array<uint32_t, 4>& color) {   // that one from 0 to 256
  return ((pixel & 0xff) * color[0] >> 8) | ((pixel >> 8 & 0xff) * color[1] & 0xff00) | ((pixel >> 16 & 0xff) * color[2] << 8 & 0xff0000) |
         ((pixel >> 24) * color[3] << 16 & 0xff000000);
}

std::array<uint32_t, 4> mixed(const std::array<int64_t, 4>& at) {
  std::array<uint32_t, 4> color{};
  for (size_t i = 0; i < 4; ++i) color[i] = static_cast<uint32_t>(std::clamp<int64_t>(at[i] >> 16, 0, 256));
  return color;
}

void turnGrey(uint32_t& pixel) {
  const uint32_t grey = ((pixel & 0xff) * 7471 + (pixel >> 8 & 0xff) * 38470 + (pixel >> 16 & 0xff) * 19595 + 0x8000) >> 16;
  pixel = (pixel & 0xff000000) | grey << 16 | grey << 8 | grey;
}

#ifdef __SSE2__
// What shows between four pixels, so many 128ths to the right and below. Rounded as pixman does it.
uint32_t between(const uint32_t* upper, const uint32_t* lower, int right, int below) {
  const auto shared = [right](const uint32_t* two, int share) {
    const __m128i pixels = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(two));
    const __m128i pairs = _mm_unpacklo_epi8(_mm_unpacklo_epi8(pixels, _mm_srli_si128(pixels, 4)), _mm_setzero_si128());
    return _mm_madd_epi16(pairs, _mm_set1_epi32((128 - right) * share | right * share << 16));
  };
  const __m128i all = _mm_srli_epi32(_mm_add_epi32(shared(upper, 128 - below), shared(lower, below)), 14);
  const __m128i parts = _mm_packs_epi32(all, all);
  return static_cast<uint32_t>(_mm_cvtsi128_si32(_mm_packus_epi16(parts, parts)));
}
#endif

constexpr int kRows = 32;                                  // of a face that are made at a time
using Reach = std::array<std::pair<int, int>, kRows>;      // from which column to which

// What lies within a mask is drawn as if there were none. Then comes back what was there, where it doesn't show.
struct Mask {
  Box outer;                                               // that is drawn around it
  const Canvas::Batch* stencil;
  Box reach{};                                             // around the shapes of the stencil
  std::vector<bool> shapes{};
  std::vector<uint32_t> before{};

  size_t place(int x, int y) const {
    return static_cast<size_t>(y - outer.top) * static_cast<size_t>(outer.width()) + static_cast<size_t>(x - outer.left);
  }
  void add(const Box& part, const Reach& columns, const Pixels& inks, Way by) {
    reach = around(reach, part + by);
    shapes.resize(static_cast<size_t>(outer.width()) * static_cast<size_t>(outer.height()));
    for (int y = part.top; y < part.bottom; ++y) {
      const auto [from, to] = columns[static_cast<size_t>(y - part.top)];
      for (int x = from; x < to; ++x)
        if (stencil->threshold >= 1 || static_cast<float>(inks.at(x - part.left, y - part.top) >> 24) > stencil->threshold * 255)
          shapes[place(x + by.right, y + by.down)] = true;
    }
  }
  bool shows(int x, int y) const { return (!shapes.empty() && shapes[place(x, y)]) != stencil->inverted; }
};

// Draws a part of a picture, at the same time as others draw theirs.
class Brush {
 public:
  Brush(Pages& all, size_t itsNumber) : pages(all), number(itsNumber) {}

  int draw(const Drawing& drawing, Memory& into, const Box& band) {    // how many calls it took
    const int width = into.width, height = into.height;
    const auto* const below = static_cast<Memory*>(drawing.below);
    picture = &into;
    image = into.image();
    if (rows.width < width) {
      rows = empty(width, kRows);
      rowsImage = imageOf(rows);
    }
    calls = 0;
    for (const auto& [box, hasGround, steps] : drawing.parts) {
      const int left = static_cast<int>(box.x), bottom = height - static_cast<int>(box.y);
      area = shared({left, bottom - static_cast<int>(box.height), left + static_cast<int>(box.width), bottom}, band);
      if (area.isEmpty()) continue;
      for (int y = area.top; !hasGround && y < area.bottom; ++y)
        if (below)
          std::copy_n(below->at(area.left, y), area.width(), into.at(area.left, y));
        else
          std::fill_n(into.at(area.left, y), area.width(), 0);
      for (const Drawing::Step& step : steps) {
        if (step.batch) begin(*step.batch);
        draw(drawing, std::span(drawing.indices).subspan(step.first, step.count));
      }
    }
    return calls;
  }

 private:
  void begin(const Canvas::Batch& batch) {
    using enum Canvas::Batch::Kind;
    isStencil = batch.kind == Stencil;
    if (isStencil) masks.push_back({area, &batch});
    if (batch.kind == Content) {
      Mask& mask = masks.back();
      if (!mask.stencil->inverted) area = mask.reach;
      for (int y = area.top; y < area.bottom; ++y) mask.before.insert(mask.before.end(), picture->at(area.left, y), picture->at(area.right, y));
    }
    if (batch.kind == EndMask) {
      const Mask& mask = masks.back();
      auto before = mask.before.begin();
      for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x, ++before)
          if (!mask.shows(x, y)) *picture->at(x, y) = *before;
      area = mask.outer;
      masks.pop_back();
    }
  }

  // Triangles around a common corner are one face, as long as all goes on evenly.
  void draw(const Drawing& drawing, std::span<const uint32_t> indices) {
    const float across = drawing.pixels.width / drawing.visible.width, up = drawing.pixels.height / drawing.visible.height;
    const auto corner = [&](size_t i) {
      constexpr float kColor = 256 / 255.f;
      const Vertex& its = drawing.corners[indices[i]];
      return Corner{its.x * across,
                    drawing.pixels.height - its.y * up,
                    {static_cast<float>(its.u) / 16, static_cast<float>(its.v) / 16, its.blue * kColor, its.green * kColor, its.red * kColor,
                     its.alpha * kColor}};
    };
    for (size_t i = 0; i < indices.size();) {
      const size_t first = i;
      face.page = drawing.corners[indices[i]].page;
      face.look = drawing.corners[indices[i]].look;
      away = face.look & Canvas::kMoved ? Way{drawing.right, -drawing.up} : Way{};
      face.corners.assign({corner(i), corner(i + 1), corner(i + 2)});
      i += 3;
      if (!face.measure()) continue;
      for (; i < indices.size() && indices[i] == indices[first] && indices[i + 1] == indices[i - 1]; i += 3) {
        const Corner next = corner(i + 2);
        if (!face.goesOnTo(next)) break;
        face.corners.push_back(next);
      }
      fill();
    }
  }

  void fill() {
    const auto [left, right] = std::ranges::minmax(face.corners, {}, &Corner::x);
    const auto [top, bottom] = std::ranges::minmax(face.corners, {}, &Corner::y);
    whole = {column(left.x), row(top.y), column(right.x), row(bottom.y)};
    const Box box = shared(whole, area + Way{-away.right, -away.down});
    if (box.isEmpty() || !findSheet()) return;
    ++calls;
    const auto fixed = [](float value) { return static_cast<int64_t>(std::round(static_cast<double>(value) * 65536)); };
    for (size_t i = 0; i < kValues; ++i)
      values[i] = {fixed(face.valueAt(i, static_cast<float>(whole.left), static_cast<float>(whole.top))), fixed(face.slopes[i].x),
                   fixed(face.slopes[i].y)};
    const bool isUpright = std::ranges::all_of(face.corners, [&, l = left.x, r = right.x, t = top.y, b = bottom.y](const Corner& corner) {
      return (corner.x == l || corner.x == r) && (corner.y == t || corner.y == b);
    });
    if (isUpright && !isStencil && fillAtOnce(box)) return;
    const auto [first, last] = face.lines(box.left, box.right);
    for (int y = std::max(box.top, first), end = std::min(box.bottom, last); y < end; y += kRows) {
      const Box part = reached({box.left, y, box.right, std::min(y + kRows, end)});
      if (part.isEmpty()) continue;
      makeInks(part);
      if (isStencil)
        masks.back().add(part, reach, rows, away);
      else
        pixman_image_composite32(PIXMAN_OP_OVER, rowsImage.get(), nullptr, image.get(), 0, 0, 0, 0, part.left + away.right, part.top + away.down,
                                 part.width(), part.height());
    }
  }

  // What the face reaches of some rows.
  Box reached(const Box& box) {
    Box part{box.right, box.top, box.left, box.bottom};
    for (int y = box.top; y < box.bottom; ++y) {
      auto& [from, to] = reach[static_cast<size_t>(y - box.top)];
      std::tie(from, to) = face.reach(y);
      from = std::max(from, box.left);
      to = std::min(to, box.right);
      if (from >= to) {
        from = to = box.left;
        continue;
      }
      part.left = std::min(part.left, from);
      part.right = std::max(part.right, to);
    }
    return part;
  }

  bool findSheet() {
    const auto middle = [&](Value value) { return static_cast<int>((face.corners[0].values[value] + face.corners[2].values[value]) / 2); };
    const AtlasSpot there{.x = static_cast<uint16_t>(middle(U)), .y = static_cast<uint16_t>(middle(V)), .width = 1, .height = 1};
    auto& page = pages[face.page];
    const auto found = std::ranges::find_if(page, [&](const Sheet& each) { return each.overlaps(there); });
    sheet = found != page.end() ? &*found : nullptr;
    return sheet;
  }

  // Most of what a picture consists of: upright boxes of one colour, or of the atlas.
  bool fillAtOnce(const Box& box) {
    if (!face.isEven(Blue, Alpha) || (face.look & (Canvas::kGrey | Canvas::kSharp)) != 0) return false;
    std::array<int, 4> color{};
    for (size_t i = 0; i < 4; ++i) color[i] = static_cast<int>(face.corners[0].values[Blue + i] * 255 / 256 + 0.5f);
    const bool isPlain = face.isEven(U, V), isPale = std::ranges::all_of(color, [&](int part) { return part == color[Alpha - Blue]; });
    if (!isPlain && stretch(box, isPale ? Stretcher::Tint{.alpha = color[0]} : Stretcher::Tint{.color = mixed(colorsAt(0, 0))})) return true;
    if (!isPlain && !isPale) return false;
    const Image ink = isPlain || color[0] < 255 ? imageOf(color) : nullptr;
    const auto [left, top, right, bottom] = box + away;
    if (isPlain)
      pixman_image_composite32(PIXMAN_OP_OVER, ink.get(), nullptr, image.get(), 0, 0, 0, 0, left, top, right - left, bottom - top);
    else
      sample(PIXMAN_OP_OVER, ink.get(), box, image.get(), left, top);
    return true;
  }

  bool stretch(const Box& box, const Stretcher::Tint& tint) {
    static const bool works = Stretcher::works();
    if (!works || values[U].y != 0 || values[V].x != 0) return false;
    const pixman_transform_t way = place();
    const Stretcher::Way across{sourceAt(way, 0, box.left, box.top), way.matrix[0][0]}, down{sourceAt(way, 1, box.left, box.top), way.matrix[1][1]};
    const bool isCopy =
        tint == Stretcher::Tint() && across.step == pixman_fixed_1 && down.step == pixman_fixed_1 && ((across.start | down.start) & 0xffff) == 0;
    return !isCopy && stretcher.draw(sheet->pixels(face.look & Canvas::kSmall), across, down, tint, box.width(), box.height(),
                                     picture->at(box.left + away.right, box.top + away.down), picture->pitch);
  }

  std::array<int64_t, 4> colorsAt(int column, int row) const {
    std::array<int64_t, 4> all{};
    for (size_t i = 0; i < 4; ++i) all[i] = values[Blue + i].at(column, row);
    return all;
  }

  // Into the first rows: what the atlas has there, in the colours of the face, and nothing beside it.
  void makeInks(const Box& part) {
    constexpr std::array<uint32_t, 4> kWhite{256, 256, 256, 256};         // which changes nothing
    const bool isPlain = face.isEven(U, V), isEven = face.isEven(Blue, Alpha);
    if (!isPlain && !turn(part)) sample(PIXMAN_OP_SRC, nullptr, part, rowsImage.get(), 0, 0);
    for (int y = 0; y < part.height(); ++y) {
      const auto [from, to] = reach[static_cast<size_t>(y)];
      uint32_t* const line = rows.rgba.data() + static_cast<ptrdiff_t>(y) * rows.width;
      uint32_t* const first = line + std::max(0, from - part.left);
      uint32_t* const last = std::max(first, line + to - part.left);
      std::fill(line, first, 0);
      std::fill(last, line + part.width(), 0);
      std::array<int64_t, 4> at = colorsAt(from - whole.left, part.top + y - whole.top);
      std::array<uint32_t, 4> color = mixed(at);
      if (isPlain) std::fill(first, last, isEven ? product(0xffffffff, color) : 0xffffffff);
      if (!isEven || (!isPlain && color != kWhite))
        for (uint32_t* ink = first; ink < last; ++ink) {
          *ink = product(*ink, color);
          if (isEven) continue;
          for (size_t i = 0; i < 4; ++i) at[i] += values[Blue + i].x;
          color = mixed(at);
        }
      if (face.look & Canvas::kGrey) std::for_each(first, last, turnGrey);
    }
  }

  // Where the sheet lies below the face: for a pixel to the right, for one down, at the upper left of its box.
  pixman_transform_t place() const {
    const auto part = [&](int64_t value) { return static_cast<pixman_fixed_t>(face.look & Canvas::kSmall ? value / 2 : value); };
    const Even &u = values[U], &v = values[V];
    return {{{part(u.x), part(u.y), part(u.start - (int64_t{sheet->place.x} << 16))},
             {part(v.x), part(v.y), part(v.start - (int64_t{sheet->place.y} << 16))},
             {0, 0, pixman_fixed_1}}};
  }

  // From the middle of the sheet's first pixel, in 65536ths. As pixman rounds it.
  int64_t sourceAt(const pixman_transform_t& way, int axis, int x, int y) const {
    const auto& [right, down, start] = way.matrix[axis];
    return start + int64_t{right} * (x - whole.left) + int64_t{down} * (y - whole.top) + ((int64_t{right} + down + 1) >> 1) - pixman_fixed_1 / 2;
  }

#ifdef __SSE2__
  // A turned picture as sample() shows it, only faster. False for others, and where it would look beyond the edge of the sheet.
  bool turn(const Box& part) {
    if ((values[U].y == 0 && values[V].x == 0) || face.look & Canvas::kSharp) return false;
    const Pixels& from = sheet->pixels(face.look & Canvas::kSmall);
    const pixman_transform_t way = place();
    const auto at = [&](int axis, int x, int y) { return sourceAt(way, axis, x, y); };
    const auto isInside = [&](int x, int y) {
      const int64_t column = at(0, x, y) >> 16, line = at(1, x, y) >> 16;
      return column >= 0 && line >= 0 && column + 1 < from.width && line + 1 < from.height;
    };
    for (int y = part.top; y < part.bottom; ++y) {
      const auto [first, last] = reach[static_cast<size_t>(y - part.top)];
      if (first < last && !(isInside(first, y) && isInside(last - 1, y))) return false;
    }
    for (int y = part.top; y < part.bottom; ++y) {
      const auto [first, last] = reach[static_cast<size_t>(y - part.top)];
      int64_t u = at(0, first, y), v = at(1, first, y);
      uint32_t* ink = rows.rgba.data() + static_cast<ptrdiff_t>(y - part.top) * rows.width + (first - part.left);
      for (int x = first; x < last; ++x, u += way.matrix[0][0], v += way.matrix[1][0]) {
        const uint32_t* const pixel = from.rgba.data() + (v >> 16) * from.width + (u >> 16);
        uint64_t upper, lower;                             // two pixels each; beside a figure all four are empty
        std::memcpy(&upper, pixel, 8);
        std::memcpy(&lower, pixel + from.width, 8);
        *ink++ = (upper | lower) == 0 ? 0 : between(pixel, pixel + from.width, static_cast<int>(u >> 9 & 127), static_cast<int>(v >> 9 & 127));
      }
    }
    return true;
  }
#else
  static bool turn(const Box&) { return false; }
#endif

  void sample(pixman_op_t how, pixman_image_t* alpha, const Box& box, pixman_image_t* to, int x, int y) {
    pixman_image_t* const from = sheet->image(number, face.look & Canvas::kSmall);
    const pixman_transform_t place = this->place();
    pixman_image_set_transform(from, &place);
    pixman_image_set_filter(from, face.look & Canvas::kSharp ? PIXMAN_FILTER_NEAREST : PIXMAN_FILTER_BILINEAR, nullptr, 0);
    pixman_image_composite32(how, from, alpha, to, box.left - whole.left, box.top - whole.top, 0, 0, x, y, box.width(), box.height());
  }

  Pages& pages;
  const size_t number;
  Sheet* sheet = nullptr;                                  // that the face shows
  Memory* picture = nullptr;
  Image image;                                             // of it
  Box area{};                                              // that is drawn
  std::vector<Mask> masks;                                 // that have begun
  bool isStencil = false;                                  // the mask is drawn, not the picture
  Face face;
  Way away;                                                // from its corners to where it shows
  Box whole{};                                             // around it
  Values values{};
  Reach reach{};                                           // of the face in some rows
  Stretcher stretcher;
  Pixels rows;                                             // these, on their way into the picture
  Image rowsImage;
  int calls = 0;
};

class ProcessorFiller : public Filler {
 public:
  void fitPages() override {
    pages.resize(static_cast<size_t>(atlas().pages()));
    auto& letters = pages[atlas().white().page];           // they have a page in common
    if (letters.empty()) letters.emplace_back(AtlasSpot{.width = Atlas::kPage}, std::vector<uint32_t>());
    letters[0].grow(atlas().height(atlas().white().page));
  }
  void send(const AtlasSpot& spot, std::vector<uint32_t> pixels) override {
    exchangeRedAndBlue(pixels);
    auto& page = pages[spot.page];
    if (spot.page == atlas().white().page) return page[0].write(spot, pixels);
    std::erase_if(page, [&](const Sheet& old) { return old.overlaps(spot); });
    page.emplace_back(spot, std::move(pixels));
  }
  void forget(const AtlasSpot& spot) override {
    if (spot.page < pages.size()) std::erase_if(pages[spot.page], [&](const Sheet& old) { return old.place == spot; });
  }
  std::unique_ptr<Target> target(int width, int height) override { return std::make_unique<Memory>(width, height); }
  std::unique_ptr<Target> targetIn(const Pane& window) override { return std::make_unique<Memory>(window); }

  // In bands from above to below. Each brush takes the next one, so that none waits for a core that is busy.
  int draw(const Drawing& drawing, Target* into) override {
    constexpr float kBand = 400'000;                       // pixels; less isn't worth another core
    if (!into) return 0;
    auto& memory = static_cast<Memory&>(*into);
    float pixels = 0;
    for (const Drawing::Part& part : drawing.parts) pixels += part.box.width * part.box.height;
    const int bands = std::max(1, static_cast<int>(pixels / kBand)), height = memory.height;
    std::atomic<int> next = 0, calls = 0;
    const auto work = [&](Brush& brush) {
      for (int band = next++; band < bands; band = next++)
        calls += brush.draw(drawing, memory, {0, height * band / bands, memory.width, height * (band + 1) / bands});
    };
    {
      std::vector<std::jthread> others;
      for (size_t i = 1; i < std::min<size_t>(kBrushes, static_cast<size_t>(bands)); ++i) others.emplace_back([&, i] { work(brushes[i]); });
      work(brushes[0]);
    }
    return calls;
  }

 private:
  Pages pages;
  std::array<Brush, kBrushes> brushes{{{pages, 0}, {pages, 1}, {pages, 2}, {pages, 3}}};
};
}  // namespace

std::unique_ptr<Filler> processorFiller() { return std::make_unique<ProcessorFiller>(); }
