#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/basics.h"
#include "engine/draw/picture.h"
#include "engine/node.h"

struct Vertex {
  float x, y;                                              // design points of the scene
  uint16_t u, v;                                           // pixels of the page
  uint8_t red, green, blue, alpha;                         // multiplied by alpha
  uint16_t page;                                           // Canvas::kPlain: colour only
  uint16_t look;                                           // 0 normal, 1 grey
};

// What an update draws, as triangles. The nodes write into it; a graphics card, if there is one, reads it.
class Canvas {
 public:
  static constexpr uint16_t kPlain = 0xffff;

  // Set by the tree for each node's own drawing.
  Affine at;
  Tint tint;
  bool grey = false;

  void clear(float pixelsPerPoint);
  float pixelsPerPoint() const { return pixels; }          // glyphs are made for the screen as it is

  void picture(const Picture&, const Rect& box);           // the whole picture, stretched to the box
  void part(const Picture&, const Rect& box, const Rect& from);   // from: in points of the picture, lower left
  void ninePatch(const Picture&, const Rect& box, const Rect& centre);   // centre from the top left, in source pixels
  void spot(const Spot&, const Rect& box, Color = kWhite, float alpha = 1);   // glyphs
  void rectangle(const Rect& box, Color, float alpha = 1);
  void polygon(std::span<const Point>, Color, float alpha = 1);   // convex
  void segment(Point from, Point to, float radius, Color, float alpha = 1);
  void shapes(std::span<const Vertex> triangles);          // made once, moved and coloured by at and tint

  void pushClip(const Rect& box);                          // as an upright box on the screen; inside the one before
  void popClip();
  // What comes between beginContent and endMask shows only where the stencil's alpha is above the threshold (or not, if inverted).
  void beginStencil(float threshold, bool inverted);
  void beginContent();
  void endMask();

  struct Batch {
    enum class Kind : uint8_t { Triangles, Stencil, Content, EndMask } kind = Kind::Triangles;
    Rect clip{};                                           // in points of the scene; without width: none
    bool clipped = false;
    float threshold = 0;
    bool inverted = false;
    uint32_t first = 0, count = 0;                         // indices
  };
  const std::vector<Vertex>& vertices() const { return vertices_; }
  const std::vector<uint32_t>& indices() const { return indices_; }
  const std::vector<Batch>& batches() const { return batches_; }

 private:
  std::vector<Vertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<Batch> batches_;
  std::vector<Rect> clips;
  float pixels = 1;
};
