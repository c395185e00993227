#include "engine/draw/changes.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

namespace {

constexpr float kPartCost = 1500;                          // to draw another part takes as long as so many pixels more
constexpr float kLeastCover = 2000;                        // pixels of a piece that hides others
constexpr size_t kMostParts = 64;
constexpr size_t kMany = 500;                              // pieces in a row that have changed: one box around them all will do
constexpr size_t kFarthest = 400;                          // how far to look for the next piece that both pictures have: beyond a city's people

using Pieces = std::span<const Canvas::Piece>;

float area(const Rect& box) { return box.width * box.height; }

Rect around(const Rect& a, const Rect& b) {
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}

// Boxes that lie close together become one.
void add(std::vector<Rect>& parts, Rect box, float cost) {
  for (size_t i = 0; i < parts.size();) {
    const Rect both = around(parts[i], box);
    if (both == parts[i]) return;
    if (area(both) > area(parts[i]) + area(box) + cost) {
      ++i;
      continue;
    }
    box = both;
    parts[i] = parts.back();
    parts.pop_back();
    i = 0;                                                 // the larger box may reach those that it has passed
  }
  parts.push_back(box);
}

// How many pieces of each have to be left out until both go on alike. Mostly as many have gone as have come.
std::pair<size_t, size_t> apart(Pieces before, Pieces now) {
  size_t even = 1;
  while (even < before.size() && even < now.size() && before[even].print != now[even].print) ++even;
  const bool meet = even < before.size() && even < now.size();
  const size_t most = std::min({kFarthest, meet ? even * 2 : kFarthest, before.size() + now.size()});
  for (size_t sum = 1; sum < most; ++sum)
    for (size_t first = sum < now.size() ? 0 : sum - now.size() + 1; first <= sum && first < before.size(); ++first)
      if (before[first].print == now[sum - first].print) return {first, sum - first};
  return meet ? std::pair{even, even} : std::pair{before.size(), now.size()};
}

// Pixels that a piece covers wholly. Each shows what lies at its centre.
Rect solidPixels(const Canvas::Piece& piece, Point scale) {
  constexpr float kCentre = 0.49f;                         // the places of a plane that has moved far are less exact
  const Rect& solid = piece.solid;
  const float x = std::ceil(solid.x * scale.x - kCentre), y = std::ceil(solid.y * scale.y - kCentre);
  const float right = std::floor((solid.x + solid.width) * scale.x + kCentre), top = std::floor((solid.y + solid.height) * scale.y + kCentre);
  return {x, y, std::max(0.f, right - x), std::max(0.f, top - y)};
}

bool holds(const Rect& all, const Rect& part) {
  return part.x >= all.x && part.y >= all.y && part.x + part.width <= all.x + all.width && part.y + part.height <= all.y + all.height;
}

struct Cover {
  size_t place;                                            // in the present picture
  Rect box;
};

// What is left of a box beside a cover that lies over one side of it, or over all of it.
Rect uncovered(const Rect& box, const Rect& cover) {
  const Rect hidden = shared(box, cover);
  if (hidden.width == box.width && hidden.height > 0) {
    if (hidden.y == box.y) return {box.x, box.y + hidden.height, box.width, box.height - hidden.height};
    if (hidden.y + hidden.height == box.y + box.height) return {box.x, box.y, box.width, box.height - hidden.height};
  }
  if (hidden.height == box.height && hidden.width > 0) {
    if (hidden.x == box.x) return {box.x + hidden.width, box.y, box.width - hidden.width, box.height};
    if (hidden.x + hidden.width == box.x + box.width) return {box.x, box.y, box.width - hidden.width, box.height};
  }
  return box;
}

}  // namespace

std::vector<Rect> changedParts(Pieces before, Pieces now, Size visible, Size pixels, std::vector<Rect> parts) {
  const float x = pixels.width / visible.width, y = pixels.height / visible.height;
  std::vector<Cover> covers;                               // that are in both pictures
  struct Change {
    Pieces pieces;
    size_t above;                                          // the first piece over them that is in both
  };
  std::vector<Change> changes;
  // What both hold in the same order looks the same; all else has come, gone or changed.
  const auto same = [&](size_t place) {
    const Rect box = solidPixels(now[place], {x, y});
    if (area(box) >= kLeastCover) covers.push_back({place, box});
  };
  Pieces old = before, present = now;
  while (!old.empty() && !present.empty() && old.back().print == present.back().print) {
    old = old.first(old.size() - 1);
    present = present.first(present.size() - 1);
  }
  for (size_t place = present.size(); place < now.size(); ++place) same(place);
  for (size_t place = 0; !old.empty() || !present.empty();) {
    if (!old.empty() && !present.empty() && old[0].print == present[0].print) {
      same(place++);
      old = old.subspan(1);
      present = present.subspan(1);
      continue;
    }
    const auto [gone, come] = apart(old, present);
    place += come;
    changes.push_back({old.first(gone), place});
    changes.push_back({present.first(come), place});
    old = old.subspan(gone);
    present = present.subspan(come);
  }

  const auto changedBox = [&](Point from, Point to, size_t above) {
    const float left = std::max(0.f, std::floor(from.x * x)), low = std::max(0.f, std::floor(from.y * y));
    const float right = std::min(pixels.width, std::ceil(to.x * x)), high = std::min(pixels.height, std::ceil(to.y * y));
    if (left >= right || low >= high) return;
    Rect box{left, low, right - left, high - low};
    for (const Cover& cover : covers)
      if (cover.place >= above) box = uncovered(box, cover.box);
    if (area(box) > 0) add(parts, box, kPartCost);
  };
  for (const auto& [pieces, above] : changes) {
    Canvas::Piece all;
    for (const Canvas::Piece& piece : pieces) {
      if (pieces.size() < kMany) changedBox(piece.low, piece.high, above);
      all.low = {std::min(all.low.x, piece.low.x), std::min(all.low.y, piece.low.y)};
      all.high = {std::max(all.high.x, piece.high.x), std::max(all.high.y, piece.high.y)};
    }
    if (pieces.size() >= kMany) changedBox(all.low, all.high, above);
  }
  for (float cost = kPartCost * 2; parts.size() > kMostParts; cost *= 2)
    for (const Rect& part : std::exchange(parts, {})) add(parts, part, cost);
  return parts;
}

std::vector<Rect> openParts(Pieces above, Size visible, Size pixels) {
  constexpr float kWorth = 20000;                          // pixels that needn't be drawn, for some parts more
  std::vector<Rect> open{{0, 0, pixels.width, pixels.height}};
  for (const Canvas::Piece& piece : above) {
    const Rect solid = solidPixels(piece, {pixels.width / visible.width, pixels.height / visible.height});
    if (area(solid) < kWorth) continue;
    for (const Rect& part : std::exchange(open, {})) {
      const Rect hidden = shared(part, solid);
      if (area(hidden) <= 0) {
        open.push_back(part);
        continue;
      }
      const float right = hidden.x + hidden.width, top = hidden.y + hidden.height;
      for (const Rect& beside :
           {Rect{part.x, part.y, part.width, hidden.y - part.y}, Rect{part.x, top, part.width, part.y + part.height - top},
            Rect{part.x, hidden.y, hidden.x - part.x, hidden.height}, Rect{right, hidden.y, part.x + part.width - right, hidden.height}})
        if (area(beside) > 0) open.push_back(beside);
    }
  }
  return open;
}

Seen seenIn(const Rect& part, Pieces pieces, Size visible, Size pixels) {
  const Point scale{pixels.width / visible.width, pixels.height / visible.height};
  Seen seen{std::vector<bool>(pieces.size())};
  std::vector<Rect> covers;
  Rect open = part;                                        // where something may shine through
  for (size_t i = pieces.size(); i-- > 0 && !seen.hasGround;) {   // from the top
    const Canvas::Piece& piece = pieces[i];
    const float x = piece.low.x * scale.x, y = piece.low.y * scale.y;
    const Rect box = shared(part, {x, y, piece.high.x * scale.x - x, piece.high.y * scale.y - y});
    if (area(box) <= 0 || std::ranges::any_of(covers, [&](const Rect& cover) { return holds(cover, box); })) continue;
    seen.pieces[i] = true;
    const Rect solid = shared(part, solidPixels(piece, scale));
    if (area(solid) > 0) covers.push_back(solid);
    open = uncovered(open, solid);
    seen.hasGround = area(open) <= 0;
  }
  return seen;
}
