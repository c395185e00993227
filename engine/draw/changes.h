#pragma once
#include <vector>

#include "engine/draw/canvas.h"

// What has to be drawn again where another picture has been: boxes in pixels from the lower left. They may hold more than has changed.
std::vector<Rect> changedParts(const std::vector<Canvas::Piece>& before, const std::vector<Canvas::Piece>& now, Size visible, Size pixels);
