#include "engine/draw/shapes.h"

#include <utility>

void Shapes::add(Shape shape) {
  shapes.push_back(std::move(shape));
  madeFor = 0;
  redraw();
}

void Shapes::segment(Point from, Point to, float radius, Paint paint) { add({{from, to}, radius, paint}); }

void Shapes::polygon(std::vector<Point> corners, Paint paint, float outline, Paint outlined) {
  if (corners.size() < 3) return;
  add({corners, 0, paint});
  if (outline <= 0) return;
  Point before = corners.back();
  for (const Point corner : corners) segment(std::exchange(before, corner), corner, outline / 2, outlined);
}

void Shapes::clear() {
  if (shapes.empty()) return;
  shapes.clear();
  madeFor = 0;
  redraw();
}

void Shapes::paintTree(Canvas& canvas, const Affine& outer, const Tint& inherited) {
  outside = inherited;
  Node::paintTree(canvas, outer, inherited);
}

void Shapes::draw(Canvas& canvas) {
  const float scale = 1 / canvas.pixel();
  if (madeFor == 0 || scale > madeFor * 1.5f || scale < madeFor / 1.5f) {  // else their smooth edges are right as they are
    madeFor = scale;
    made.clear(scale);
    for (const auto& [points, radius, paint] : shapes)
      if (radius > 0)
        made.segment(points[0], points[1], radius, paint.color, paint.alpha);
      else
        made.polygon(points, paint.color, paint.alpha);
  }
  canvas.tint = outside;
  canvas.paste(made);
}
