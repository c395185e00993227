#pragma once
#include <array>
#include <vector>

#include "engine/node.h"

// Lines and flat ground of a map, drawn by code.
class Sketch : public Node {
 public:
  struct Ink {
    Color color{};
    float strength = 1, radius = 1;                        // radius: half as wide as a line is
  };
  void line(Point from, Point to, const Ink&);
  void square(const std::array<Point, 4>& corners, const Ink&);   // filled

 private:
  struct Shape {
    std::vector<Point> points;
    Ink ink;
  };
  void draw(Canvas&) override;
  std::vector<Shape> all;
};
