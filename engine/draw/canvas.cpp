#include "engine/draw/canvas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <map>
#include <numbers>
#include <string>

#include "engine/text/text_layout.h"

namespace {
constexpr float kSmallest = 0.3f;                          // pixels of the screen for one of a picture: below, its half size looks better

uint8_t byte(float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f) + 0.5f); }

// A shadow may lie outside of the picture's size. A part that reaches the picture's edge takes it along.
Rect withShadow(const Rect& from, const Rect& inked, Size size) {
  const float left = from.x <= 0 ? std::min(from.x, inked.x) : from.x, low = from.y <= 0 ? std::min(from.y, inked.y) : from.y;
  const float right = from.x + from.width, top = from.y + from.height;
  return {left, low, (right >= size.width ? std::max(right, inked.x + inked.width) : right) - left,
          (top >= size.height ? std::max(top, inked.y + inked.height) : top) - low};
}

Vertex between(const Vertex& a, const Vertex& b, float t) {
  const auto mix = [t](auto from, auto to) {
    return static_cast<decltype(from)>(std::lround(static_cast<float>(from) + (static_cast<float>(to) - static_cast<float>(from)) * t));
  };
  Vertex point = a;
  point.x = a.x + (b.x - a.x) * t;
  point.y = a.y + (b.y - a.y) * t;
  point.u = mix(a.u, b.u);
  point.v = mix(a.v, b.v);
  point.red = mix(a.red, b.red);
  point.green = mix(a.green, b.green);
  point.blue = mix(a.blue, b.blue);
  point.alpha = mix(a.alpha, b.alpha);
  return point;
}

size_t mixed(size_t all, size_t more) { return (all ^ more) * 0x9e3779b97f4a7c15 + (all >> 29); }

size_t printOf(std::span<const Vertex> corners, size_t all) {
  for (const Vertex& corner : corners) {
    uint64_t place = 0, looks = 0;
    uint32_t page = 0;
    static_assert(sizeof corner == sizeof place + sizeof looks + sizeof page);
    std::memcpy(&place, &corner.x, sizeof place);
    std::memcpy(&looks, &corner.u, sizeof looks);
    std::memcpy(&page, &corner.page, sizeof page);
    all = mixed(all, place) ^ mixed(looks, page);
  }
  return all;
}

// Keeps what lies on one side of an upright or level line.
void cutSide(std::vector<Vertex>& corners, float Vertex::* axis, float limit, float sign) {
  static std::vector<Vertex> kept;
  kept.clear();
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vertex &here = corners[i], &next = corners[(i + 1) % corners.size()];
    const float inside = (here.*axis - limit) * sign, then = (next.*axis - limit) * sign;
    if (inside >= 0) kept.push_back(here);
    if ((inside < 0) != (then < 0)) kept.push_back(between(here, next, inside / (inside - then)));
  }
  corners.swap(kept);
}
}  // namespace

void Canvas::clear(float pixelsPerPoint, Size visible) {
  at = {};
  tint = {};
  grey = false;
  pixels = pixelsPerPoint;
  vertices_.clear();
  indices_.clear();
  batches_.assign(1, {});
  pieces_.assign(1, {});
  plane_.end = 0;
  masks = 0;
  clips.clear();
  if (visible.width > 0) clips.push_back({0, 0, visible.width, visible.height});
}

size_t Canvas::fingerprint() const {
  size_t all = 1;
  for (const Piece& piece : pieces_) all = mixed(all, piece.print);
  for (const int each : {plane().number, plane().right, plane().up}) all = mixed(all, static_cast<size_t>(each));
  return all;
}

float Canvas::pixel() const {
  const float scale = std::sqrt(std::abs(at.a * at.d - at.b * at.c)) * pixels;
  return scale > 0 ? 1 / scale : 1;
}

Canvas::Ink Canvas::ink(uint16_t page, Color color, float alpha) const {
  const float all = tint.alpha * alpha;
  const auto part = [all](float share, uint8_t of) { return byte(share * static_cast<float>(of) * all); };
  const int look = (grey ? kGrey : 0) | (planeClip > 0 ? kMoved : 0);
  return {part(tint.red, color.red), part(tint.green, color.green), part(tint.blue, color.blue), byte(all * 255), page, static_cast<uint16_t>(look)};
}

void Canvas::face(std::span<const Vertex> corners) {
  static std::vector<Vertex> cut;
  Point low, high;
  const auto measure = [&low, &high](std::span<const Vertex> all) {
    low = {kFar, kFar}, high = {-kFar, -kFar};
    for (const Vertex& corner : all) {
      low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
      high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
  };
  measure(corners);
  Piece& piece = pieces_.back();
  const bool onPlane = planeClip > 0 && clips.size() == planeClip;   // there the screen cuts, so that all looks alike when it has moved
  if (onPlane) piece.print = printOf(corners, piece.print);
  if (!clips.empty()) {
    const Rect& clip = clips.back();
    const float right = clip.x + clip.width, top = clip.y + clip.height;
    if (!(low.x < right && high.x > clip.x && low.y < top && high.y > clip.y)) return;
    if (low.x < clip.x || high.x > right || low.y < clip.y || high.y > top) {
      cut.assign(corners.begin(), corners.end());
      cutSide(cut, &Vertex::x, clip.x, 1);
      cutSide(cut, &Vertex::x, right, -1);
      cutSide(cut, &Vertex::y, clip.y, 1);
      cutSide(cut, &Vertex::y, top, -1);
      if (cut.size() < 3) return;
      if (!onPlane) corners = cut;
      measure(cut);
    }
  }
  const auto first = static_cast<uint32_t>(vertices_.size());
  vertices_.insert(vertices_.end(), corners.begin(), corners.end());
  auto end = static_cast<uint32_t>(indices_.size());
  indices_.resize(end + (corners.size() - 2) * 3);
  for (uint32_t i = 2; i < corners.size(); ++i, end += 3) {
    indices_[end] = first;
    indices_[end + 1] = first + i - 1;
    indices_[end + 2] = first + i;
  }
  batches_.back().count = end - batches_.back().first;
  piece.look = piece.count == 0 || piece.look == corners[0].look ? corners[0].look : kMixed;
  piece.count = end - piece.first;
  piece.low = {std::min(piece.low.x, low.x + moved.x), std::min(piece.low.y, low.y + moved.y)};
  piece.high = {std::max(piece.high.x, high.x + moved.x), std::max(piece.high.y, high.y + moved.y)};
  if (!onPlane) piece.print = printOf(corners, piece.print);
}

void Canvas::quad(const Rect& box, const Ink& upper, const Ink& lower, float left, float top, float right, float bottom) {
  const Point low = at({box.x, box.y}), along{at.a * box.width, at.b * box.width}, up{at.c * box.height, at.d * box.height};
  const auto l = static_cast<uint16_t>(left * 16), t = static_cast<uint16_t>(top * 16), r = static_cast<uint16_t>(right * 16),
             b = static_cast<uint16_t>(bottom * 16);
  const Vertex corners[] = {
      {low.x, low.y, l, b, lower.red, lower.green, lower.blue, lower.alpha, lower.page, lower.look},
      {low.x + along.x, low.y + along.y, r, b, lower.red, lower.green, lower.blue, lower.alpha, lower.page, lower.look},
      {low.x + along.x + up.x, low.y + along.y + up.y, r, t, upper.red, upper.green, upper.blue, upper.alpha, upper.page, upper.look},
      {low.x + up.x, low.y + up.y, l, t, upper.red, upper.green, upper.blue, upper.alpha, upper.page, upper.look},
  };
  face(corners);
}

void Canvas::picture(const Picture& picture, const Rect& box) {
  beginShape();
  const Rect inked = picture.inked();
  const Size size = picture.size();
  if (size.width <= 0 || size.height <= 0) return;
  const float x = box.width / size.width, y = box.height / size.height;
  show(picture, box, {box.x + inked.x * x, box.y + inked.y * y, inked.width * x, inked.height * y}, inked, x * y);
  const Rect solid = picture.solid();
  hides({box.x + solid.x * x, box.y + solid.y * y, solid.width * x, solid.height * y}, x * y);
}

void Canvas::part(const Picture& picture, const Rect& box, const Rect& from) {
  beginShape();
  if (from.width > 0 && from.height > 0) part(picture, box, from, box.width / from.width * box.height / from.height);
}

void Canvas::part(const Picture& picture, const Rect& box, const Rect& from, float scale) {
  if (from.width <= 0 || from.height <= 0) return;
  const Rect inked = picture.inked(), seen = shared(inked, withShadow(from, inked, picture.size()));
  const float x = box.width / from.width, y = box.height / from.height;
  show(picture, box, {box.x + (seen.x - from.x) * x, box.y + (seen.y - from.y) * y, seen.width * x, seen.height * y}, seen, scale);
}

void Canvas::show(const Picture& picture, const Rect& box, const Rect& to, const Rect& seen, float scale) {
  if (!wholeBoxes() && !reaches(to)) return;               // so its pixels need not be read
  const AtlasSpot& spot = picture.spot();
  if (picture.missing()) return standIn(picture, box);
  if (wholeBoxes()) return rectangle(box, kWhite);
  if (seen.width <= 0 || seen.height <= 0) return;
  const Rect inked = picture.inked();
  const auto fine = static_cast<float>(picture.fine());
  const float left = static_cast<float>(spot.x) + (seen.x - inked.x) * fine,
              bottom = static_cast<float>(spot.y + spot.height) - (seen.y - inked.y) * fine;
  Ink own = ink(spot.page);
  if (picture.sharp())
    own.look |= kSharp;
  else if (isSmall(scale / (fine * fine)))
    own.look |= kSmall;
  quad(to, own, left, bottom - seen.height * fine, left + seen.width * fine, bottom);
  shows(spot);
}

void Canvas::standIn(const Picture& picture, const Rect& box) {
  rectangle(box, {176, 96, 140}, 0.6f);
  static std::map<std::string, TextLayout, std::less<>> names;
  const std::string_view name = std::string_view(picture.name()).substr(picture.name().rfind('/') + 1);
  auto text = names.find(name);
  if (text == names.end()) {
    text = names.emplace(name, TextLayout()).first;
    text->second.set({{.text = std::string(name), .style = {.size = 16}}}, {});
  }
  const Size size = text->second.size();
  const float scale = std::min({1.0f, box.width / (size.width + 4), box.height / size.height});
  const Affine before = at;
  at = at * Affine{scale, 0, 0, scale, box.x + (box.width - size.width * scale) / 2, box.y + (box.height - size.height * scale) / 2};
  text->second.draw(*this, {0, size.height});
  at = before;
}

void Canvas::ninePatch(const Picture& picture, const Rect& box, const Rect& centre) {
  beginShape();
  if (picture.missing()) return standIn(picture, box);
  const Size whole = picture.size();
  const float right = std::max(0.0f, whole.width - centre.x - centre.width), bottom = std::max(0.0f, whole.height - centre.y - centre.height);
  const auto fitting = [](float corners, float length) { return corners > length ? length / corners : 1; };
  const float shrink = std::min(fitting(centre.x + right, box.width), fitting(centre.y + bottom, box.height));   // a low bar keeps round ends
  struct Lines {
    float from[4], to[4];
  };
  const auto lines = [&](float size, float before, float after, float start, float length) {
    return Lines{{0, before, size - after, size}, {start, start + before * shrink, start + length - after * shrink, start + length}};
  };
  const Lines x = lines(whole.width, centre.x, right, box.x, box.width), y = lines(whole.height, bottom, centre.y, box.y, box.height);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Rect to{x.to[column], y.to[row], x.to[column + 1] - x.to[column], y.to[row + 1] - y.to[row]};
      if (to.width > 0 && to.height > 0)
        part(picture, to, {x.from[column], y.from[row], x.from[column + 1] - x.from[column], y.from[row + 1] - y.from[row]}, shrink * shrink);
    }
  const auto stretched = [](const Lines& along, float at) {
    for (int i = 0; i < 3; ++i)
      if (const float length = along.from[i + 1] - along.from[i]; length > 0 && at <= along.from[i + 1])
        return along.to[i] + (along.to[i + 1] - along.to[i]) * (at - along.from[i]) / length;
    return along.to[3];
  };
  const Rect solid = shared(picture.solid(), {0, 0, whole.width, whole.height});
  const float left = stretched(x, solid.x), low = stretched(y, solid.y);
  hides({left, low, stretched(x, solid.x + solid.width) - left, stretched(y, solid.y + solid.height) - low}, shrink * shrink);
}

void Canvas::spot(const AtlasSpot& place, const Rect& box, Color color, float alpha) { spot(place, box, color, color, alpha); }

void Canvas::spot(const AtlasSpot& spot, const Rect& box, Color upper, Color lower, float alpha) {
  const auto x = static_cast<float>(spot.x), y = static_cast<float>(spot.y);
  quad(box, ink(spot.page, upper, alpha), ink(spot.page, lower, alpha), x, y, x + static_cast<float>(spot.width),
       y + static_cast<float>(spot.height));
  shows(spot);
}

void Canvas::rectangle(const Rect& box, Color color, float alpha) {
  beginShape();
  const AtlasSpot white = atlas().white();
  const float x = static_cast<float>(white.x) + 2, y = static_cast<float>(white.y) + 2;
  quad(box, ink(white.page, color, alpha), x, y, x, y);
  if (alpha >= 1) hides(box);
}

// The inside has the full colour, which fades out towards the outer line: smooth edges without help of the card.
void Canvas::smoothFace(std::span<const Point> inner, std::span<const Point> outer, Color color, float alpha) {
  const AtlasSpot white = atlas().white();
  const Ink full = ink(white.page, color, alpha);
  const auto u = static_cast<uint16_t>(white.x * 16 + 32), v = static_cast<uint16_t>(white.y * 16 + 32);
  const auto corner = [&](Point p, bool shown) {
    const Point there = at(p);
    return shown ? Vertex{there.x, there.y, u, v, full.red, full.green, full.blue, full.alpha, full.page, full.look}
                 : Vertex{there.x, there.y, u, v, 0, 0, 0, 0, full.page, full.look};
  };
  std::vector<Vertex> inside;
  inside.reserve(inner.size());
  for (const Point& p : inner) inside.push_back(corner(p, true));
  face(inside);
  for (size_t i = 0; i < inner.size(); ++i) {
    const size_t next = (i + 1) % inner.size();
    const Vertex edge[] = {inside[i], inside[next], corner(outer[next], false), corner(outer[i], false)};
    face(edge);
  }
}

void Canvas::polygon(std::span<const Point> points, Color color, float alpha) {
  beginShape();
  if (points.size() < 3) return;
  float area = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    const Point a = points[i], b = points[(i + 1) % points.size()];
    area += a.x * b.y - b.x * a.y;
  }
  const float half = (area < 0 ? -0.5f : 0.5f) * pixel();
  const auto outwards = [&](Point from, Point to) {
    const Point way = to - from;
    const float length = std::hypot(way.x, way.y);
    return length > 0 ? Point{way.y / length, -way.x / length} : Point{};
  };
  std::vector<Point> inner, outer;
  for (size_t i = 0; i < points.size(); ++i) {
    const Point here = points[i];
    const Point a = outwards(points[(i + points.size() - 1) % points.size()], here), b = outwards(here, points[(i + 1) % points.size()]);
    const Point by = (a + b) * (half / std::max(0.25f, 1 + a.x * b.x + a.y * b.y));
    inner.push_back(here - by);
    outer.push_back(here + by);
  }
  smoothFace(inner, outer, color, alpha);
}

void Canvas::segment(Point from, Point to, float radius, Color color, float alpha) {
  beginShape();
  const float pixel = this->pixel(), half = pixel / 2;
  const int steps = std::clamp(static_cast<int>(std::sqrt(radius / pixel) * 3), 2, 24);   // of each round end
  const float thin = std::min(1.0f, 2 * radius / pixel);   // finer than a pixel: paler
  const float turn = std::atan2(to.y - from.y, to.x - from.x) + std::numbers::pi_v<float> / 2;
  std::vector<Point> inner, outer;
  for (const Point end : {from, to}) {
    const float start = turn + (inner.empty() ? 0 : std::numbers::pi_v<float>);
    for (int i = 0; i <= steps; ++i) {
      const float angle = start + std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(steps);
      const Point way{std::cos(angle), std::sin(angle)};
      inner.push_back(end + way * std::max(0.0f, radius - half));
      outer.push_back(end + way * (radius + half));
    }
  }
  smoothFace(inner, outer, color, alpha * thin);
}

bool Canvas::isSmall(float scale) const { return scale * std::abs(at.a * at.d - at.b * at.c) * pixels * pixels < kSmallest; }

void Canvas::hides(const Rect& box, float scale) {
  if (isSmall(scale) || masks > 0 || byte(tint.alpha * 255) < 255 || at.b != 0 || at.c != 0 || box.width <= 0 || box.height <= 0) return;
  Rect solid = clips.empty() ? upright(box) : shared(upright(box), clips.back());
  solid.x += moved.x;
  solid.y += moved.y;
  Rect& known = pieces_.back().solid;
  if (solid.width * solid.height > known.width * known.height) known = solid;
}

void Canvas::beginShape() {
  if (planeClip > 0) nextPiece();
}

void Canvas::shows(const AtlasSpot& spot) { pieces_.back().print = mixed(pieces_.back().print, spot.number); }

Rect Canvas::upright(const Rect& box) const {
  const Point corner = at({box.x, box.y});
  const float alongX = at.a * box.width, alongY = at.b * box.width, upX = at.c * box.height, upY = at.d * box.height;
  const float left = std::min(alongX, 0.f) + std::min(upX, 0.f), low = std::min(alongY, 0.f) + std::min(upY, 0.f);
  return {corner.x + left, corner.y + low, std::abs(alongX) + std::abs(upX), std::abs(alongY) + std::abs(upY)};
}

bool Canvas::reaches(const Rect& box) const {
  if (clips.empty()) return true;
  const Rect inside = shared(upright(box), clips.back());
  return inside.width > 0 && inside.height > 0;
}

void Canvas::pushClip(const Rect& own) {
  const Rect box = upright(own);
  clips.push_back(clips.empty() ? box : shared(box, clips.back()));
}

void Canvas::popClip() {
  if (!clips.empty()) clips.pop_back();
}

bool Canvas::beginPlane(Affine& here) {
  constexpr float kFarthest = 8192;                        // pixels: beyond, places would be less exact
  if (clips.empty() || planeClip > 0 || masks > 0 || !indices_.empty()) return false;
  const Rect clip = clips.back(), screen = clips.front();
  if ((screen.width - clip.width) * pixels > 1 || (screen.height - clip.height) * pixels > 1) return false;
  const auto isNear = [&](float to, int from, float length) {
    return std::abs(to) < kFarthest && std::abs(to - static_cast<float>(from)) < length * pixels;
  };
  const Point by{std::round((here.tx - planeAt.tx) * pixels), std::round((here.ty - planeAt.ty) * pixels)};
  const auto shape = [](const Affine& of) { return std::array{of.a, of.b, of.c, of.d}; };
  const bool isAlike = planePixels == pixels && shape(here) == shape(planeAt);
  if (isAlike && isNear(by.x, plane_.right, clip.width) && isNear(by.y, plane_.up, clip.height)) {
    plane_.right = static_cast<int>(by.x);
    plane_.up = static_cast<int>(by.y);
  } else {
    if (isAlike) {                                         // it begins anew only because that is far
      here.tx = planeAt.tx + by.x / pixels;
      here.ty = planeAt.ty + by.y / pixels;
    }
    plane_ = {.number = plane_.number + 1};
    planeAt = here;
    planePixels = pixels;
  }
  here = planeAt;
  moved = {static_cast<float>(plane_.right) / pixels, static_cast<float>(plane_.up) / pixels};
  clips.push_back({clip.x - moved.x, clip.y - moved.y, clip.width, clip.height});
  planeClip = clips.size();
  return true;
}

void Canvas::endPlane() {
  clips.pop_back();
  planeClip = 0;
  moved = {};
  nextPiece();
  plane_.end = pieces_.size() - 1;
}

void Canvas::nextPiece() {
  if (masks > 0) return;
  if (pieces_.back().count > 0) pieces_.emplace_back();
  pieces_.back() = {.first = static_cast<uint32_t>(indices_.size())};
}

void Canvas::begin(const Batch& batch) {
  pieces_.back().print = mixed(pieces_.back().print, std::hash<float>()(batch.threshold) + static_cast<size_t>(batch.kind) * 2 + batch.inverted);
  batches_.push_back(batch);
  batches_.back().first = static_cast<uint32_t>(indices_.size());
}
void Canvas::beginStencil(float threshold, bool inverted) {
  nextPiece();
  ++masks;
  begin({.kind = Batch::Kind::Stencil, .inverted = inverted, .threshold = threshold});
}
void Canvas::beginContent() { begin({.kind = Batch::Kind::Content}); }
void Canvas::endMask() {
  begin({.kind = Batch::Kind::EndMask});
  --masks;
}
