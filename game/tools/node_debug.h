#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rich_text.h"
#include "game/world/sketch.h"

// Shows where something is, by lines and dots on its node, until that goes. A second drawing under a tag takes the place of the first.
namespace NodeDebug {
inline constexpr Sketch::Ink kGreen{{0, 255, 0}, 1, 0.25f}, kRed{{255, 0, 0}, 1, 2};
void drawLine(Point from, Point to, Node&, int64_t tag, const Sketch::Ink& = kGreen);
void drawRect(int64_t tag, const Rect&, Node&, const Sketch::Ink& = kGreen, float inset = 0);
void drawPoint(Point, Node&, const Sketch::Ink& = kRed);   // those before it stay
void drawNodeRect(Node&, const Sketch::Ink& = kGreen);
void drawNodeCenter(Node&, const Sketch::Ink& = {{0, 255, 0}, 1, 2});
void drawTextureRect(Image&, const Sketch::Ink& = kGreen); // of its picture without the transparent rim
void drawTextureRectCenter(Image&, const Sketch::Ink& = kRed);
void drawSigns(RichText&, const Sketch::Ink& = kGreen);   // each with its middle
}  // namespace NodeDebug
