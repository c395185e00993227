#pragma once
#include <array>
#include <vector>

#include "engine/node.h"
#include "game/ui/colors.h"

// Of ground that a state holds, softer than those of its letters; 0: nobody's.
inline constexpr Palette kGroundColors{{207, 196, 162}, {40, 112, 212}, {218, 68, 42}, {46, 150, 68}};

void drawBorder(Canvas&, Point from, Point to, Color);     // of a state: it glows instead of being a hard line

// Lines and flat ground of a map, drawn by code.
class Sketch : public Node {
 public:
  struct Ink {
    Color color{};
    float strength = 1, radius = 1;                        // radius: half as wide as a line is; 0: a border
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
