#include "game/world/sketch.h"

#include "engine/draw/canvas.h"

void Sketch::line(Point from, Point to, const Ink& ink) { all.push_back({{from, to}, ink}), redraw(); }
void Sketch::square(const std::array<Point, 4>& corners, const Ink& ink) { all.push_back({{corners.begin(), corners.end()}, ink}), redraw(); }

void Sketch::draw(Canvas& canvas) {
  for (const auto& [points, ink] : all)
    if (points.size() == 2)
      canvas.segment(points[0], points[1], ink.radius, ink.color, ink.strength);
    else
      canvas.polygon(points, ink.color, ink.strength);
}
