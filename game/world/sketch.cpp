#include "game/world/sketch.h"

#include <cmath>

#include "engine/draw/canvas.h"

void drawBorder(Canvas& canvas, Point from, Point to, Color color) {
  constexpr float kHigh = 30;
  const Point way = to - from;
  const float length = std::hypot(way.x, way.y);
  const Affine plane = canvas.at;
  const Tint tint = canvas.tint;
  canvas.at = plane * Affine{way.x / length, way.y / length, -way.y / length, way.x / length, from.x, from.y};
  const Rect box{0, -kHigh / 2, length, kHigh};
  if (canvas.reaches(box)) {
    const auto part = [](uint8_t of) { return static_cast<float>(of) / 255; };
    canvas.tint = {tint.red * part(color.red), tint.green * part(color.green), tint.blue * part(color.blue), tint.alpha};
    canvas.picture(*pictures::find("world/border.png"), box);
    canvas.tint = tint;
  }
  canvas.at = plane;
}

void Sketch::line(Point from, Point to, const Ink& ink) {
  all.push_back({{from, to}, ink});
  redraw();
}
void Sketch::square(const std::array<Point, 4>& corners, const Ink& ink) {
  all.push_back({{corners.begin(), corners.end()}, ink});
  redraw();
}

void Sketch::draw(Canvas& canvas) {
  for (const auto& [points, ink] : all)
    if (points.size() == 2 && ink.radius == 0)
      drawBorder(canvas, points[0], points[1], ink.color);
    else if (points.size() == 2)
      canvas.segment(points[0], points[1], ink.radius, ink.color, ink.strength);
    else
      canvas.polygon(points, ink.color, ink.strength);
}
