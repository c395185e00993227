#pragma once
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/node.h"

struct Paint {
  Color color{};
  float alpha = 1;
};

// Lines, dots and areas in one node. They are made once; a moved or scaled node only carries them along.
// Each keeps its own colour and alpha, whatever colour and opacity the node has.
class Shapes : public Node {
 public:
  Shapes() = default;
  void segment(Point from, Point to, float radius, Paint);
  void dot(Point at, float radius, Paint paint) { segment(at, at, radius, paint); }
  void polygon(std::vector<Point> corners, Paint, float outline = 0, Paint outlined = {});   // convex; outline: its width, 0 for none
  void clear();
  void paintTree(Canvas&, const Affine& outer, const Tint& inherited) override;

 protected:
  Shapes(const Shapes&) = default;
  NodePtr clone() const override { return NodePtr(new Shapes(*this)); }
  void draw(Canvas&) override;

 private:
  struct Shape {
    std::vector<Point> points;
    float radius;
    Paint paint;
  };   // without radius: an area
  void add(Shape);
  std::vector<Shape> shapes;
  Canvas made;
  float madeFor = 0;                                       // pixels for one point
  Tint outside;
};
