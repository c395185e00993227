#pragma once
#include <span>
#include <vector>

#include "engine/draw/canvas.h"

// What has to be drawn again where another picture has been: boxes in pixels from the lower left. They may hold more than has changed, but
// not what has changed only below something that nothing shines through.
std::vector<Rect> changedParts(std::span<const Canvas::Piece> before, std::span<const Canvas::Piece> now, Size visible, Size pixels,
                               std::vector<Rect> parts = {});   // these anyway

// The picture, but for what lies below boxes of these pieces in which nothing shines through.
std::vector<Rect> openParts(std::span<const Canvas::Piece> above, Size visible, Size pixels);

// What shows in such a part.
struct Seen {
  std::vector<bool> pieces;
  bool hasGround = false;                                  // they fill the part, so that nothing of what was there stays
};
Seen seenIn(const Rect& part, std::span<const Canvas::Piece>, Size visible, Size pixels);
