#include "engine/draw/changes.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr float kPartCost = 1500;                          // to draw another part takes as long as so many pixels more
constexpr size_t kMostParts = 64;
constexpr size_t kMany = 500;                              // pieces in a row that have changed: one box around them all will do
constexpr size_t kFarthest = 100;                          // how far to look for the next piece that both pictures have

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

}  // namespace

std::vector<Rect> changedParts(const std::vector<Canvas::Piece>& before, const std::vector<Canvas::Piece>& now, Size visible, Size pixels) {
  const float x = pixels.width / visible.width, y = pixels.height / visible.height;
  std::vector<Rect> parts;
  const auto changedBox = [&](Point from, Point to) {
    const float left = std::max(0.f, std::floor(from.x * x)), low = std::max(0.f, std::floor(from.y * y));
    const float right = std::min(pixels.width, std::ceil(to.x * x)), high = std::min(pixels.height, std::ceil(to.y * y));
    if (left < right && low < high) add(parts, {left, low, right - left, high - low}, kPartCost);
  };
  const auto changed = [&](Pieces pieces) {
    Canvas::Piece all;
    for (const Canvas::Piece& piece : pieces) {
      if (pieces.size() < kMany) changedBox(piece.low, piece.high);
      all.low = {std::min(all.low.x, piece.low.x), std::min(all.low.y, piece.low.y)};
      all.high = {std::max(all.high.x, piece.high.x), std::max(all.high.y, piece.high.y)};
    }
    if (pieces.size() >= kMany) changedBox(all.low, all.high);
  };
  // What both hold in the same order looks the same; all else has come, gone or changed.
  Pieces old = before, present = now;
  for (; !old.empty() && !present.empty() && old.back().print == present.back().print; old = old.first(old.size() - 1))
    present = present.first(present.size() - 1);
  while (!old.empty() || !present.empty()) {
    if (!old.empty() && !present.empty() && old[0].print == present[0].print) {
      old = old.subspan(1), present = present.subspan(1);
      continue;
    }
    const auto [gone, come] = apart(old, present);
    changed(old.first(gone)), changed(present.first(come));
    old = old.subspan(gone), present = present.subspan(come);
  }
  for (float cost = kPartCost * 2; parts.size() > kMostParts; cost *= 2)
    for (const Rect& part : std::exchange(parts, {})) add(parts, part, cost);
  return parts;
}
