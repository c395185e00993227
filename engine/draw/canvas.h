#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/basics.h"
#include "engine/draw/picture.h"
#include "engine/node.h"

struct Vertex {
  float x, y;                                              // design points of the visible area
  uint16_t u, v;                                           // sixteenths of a pixel of the page
  uint8_t red, green, blue, alpha;                         // multiplied by alpha
  uint16_t page;
  uint16_t look;                                           // Canvas::kGrey, kSharp, kSmall, kMoved
};

// What an update draws, as triangles. The nodes write into it; a graphics card, if there is one, reads it.
// Clips cut the triangles themselves, so only masks begin a new draw call.
class Canvas {
 public:
  static constexpr uint16_t kGrey = 1, kSharp = 2, kSmall = 4;   // small: drawn from its half size
  static constexpr uint16_t kMoved = 8;                    // on the plane: it shows as many pixels away as that has moved
  static constexpr uint16_t kMixed = 0xffff;               // of a piece whose triangles differ
  static constexpr float kFar = 1e9f;

  // Set by the tree for each node's own drawing.
  Affine at;
  Tint tint;
  bool grey = false;

  void clear(float pixelsPerPoint, Size visible = {});     // what lies outside the visible area is left out; without width: nothing
  float pixelsPerPoint() const { return pixels; }          // glyphs are made for the screen as it is
  float pixel() const;                                     // the side of one, in points of the node

  void picture(const Picture&, const Rect& box);           // the whole picture, stretched to the box
  void part(const Picture&, const Rect& box, const Rect& from);   // from: in points of the picture, lower left
  void ninePatch(const Picture&, const Rect& box, const Rect& centre);   // centre from the top left, in source pixels
  void spot(const AtlasSpot&, const Rect& box, Color = kWhite, float alpha = 1);   // glyphs
  void spot(const AtlasSpot&, const Rect& box, Color upper, Color lower, float alpha);
  void rectangle(const Rect& box, Color, float alpha = 1);
  void polygon(std::span<const Point>, Color, float alpha = 1);   // convex, with smooth edges
  void segment(Point from, Point to, float radius, Color, float alpha = 1);   // with round ends; from == to: a dot

  void pushClip(const Rect& box);                          // as an upright box on the screen; inside the one before
  void popClip();
  // What moves as one below all that stands still. It goes by whole pixels and its corners stay as they were, so that a picture of it can be
  // moved along. The tree calls this around a node that is a plane, and draws it where "here" lies then.
  struct Plane {
    int number = 0;                                        // another one when it has jumped or looks different as a whole; 0: there is none
    int right = 0, up = 0;                                 // pixels that it has moved since
    size_t end = 0;                                        // the first piece above it
  };
  bool beginPlane(Affine& here);                           // not when something lies below it
  void endPlane();
  Plane plane() const { return plane_.end > 0 ? plane_ : Plane(); }
  bool reaches(const Rect& box) const;                     // into the clip: else its pictures and glyphs need not be made
  // What comes between beginContent and endMask shows only where the stencil's alpha is above the threshold (or not, if inverted).
  // Threshold 1 tests nothing: the stencil's whole boxes count.
  void beginStencil(float threshold, bool inverted);
  void beginContent();
  void endMask();

  // What one node has drawn, or a mask with all that it holds. Two pictures are compared by them. On a plane each picture and shape is one,
  // so that only what comes into sight there is drawn; the letters of a text stay together.
  struct Piece {
    size_t print = 0;                                      // another one when it looks different, or stands elsewhere
    uint16_t look = 0;                                     // as that of its corners
    uint32_t first = 0, count = 0;                         // indices
    Point low{kFar, kFar}, high{-kFar, -kFar};             // around it
    Rect solid{};                                          // a box in which nothing below it shines through
  };
  void nextPiece();                                        // the tree calls it before each node's own drawing
  const std::vector<Piece>& pieces() const { return pieces_; }

  struct Batch {
    enum class Kind : uint16_t { Triangles, Stencil, Content, EndMask } kind = Kind::Triangles;
    bool inverted = false;                                 // of a stencil, as its threshold
    float threshold = 0;
    uint32_t first = 0, count = 0;                         // indices
  };
  const std::vector<Vertex>& vertices() const { return vertices_; }
  const std::vector<uint32_t>& indices() const { return indices_; }
  const std::vector<Batch>& batches() const { return batches_; }
  size_t fingerprint() const;                              // another one when it looks different

 private:
  struct Ink {
    uint8_t red, green, blue, alpha;
    uint16_t page, look;
  };
  Ink ink(uint16_t page, Color = kWhite, float alpha = 1) const;
  void quad(const Rect& box, const Ink& ink, float left, float top, float right, float bottom) { quad(box, ink, ink, left, top, right, bottom); }
  void quad(const Rect& box, const Ink& upper, const Ink& lower, float left, float top, float right,
            float bottom);                                 // the last four in pixels of the page
  Rect upright(const Rect& box) const;                     // around it, as it lies on the screen
  void part(const Picture&, const Rect& box, const Rect& from, float scale);   // scale: of its area, so that the parts of one look alike
  void show(const Picture&, const Rect& box, const Rect& to, const Rect& seen, float scale);   // what is seen of it, and where
  void beginShape();                                       // or a picture
  void shows(const AtlasSpot&);                            // the piece looks different once another picture lies there
  void hides(const Rect& box, float scale = 1);            // what lies below it, unless the tint is transparent
  bool isSmall(float scale) const;                         // drawn from its half size
  void standIn(const Picture&, const Rect& box);           // for a missing one
  void face(std::span<const Vertex> corners);              // convex; cut to the clip
  void begin(const Batch&);
  void smoothFace(std::span<const Point> inner, std::span<const Point> outer, Color, float alpha);
  bool wholeBoxes() const { return batches_.back().kind == Batch::Kind::Stencil && batches_.back().threshold >= 1; }

  std::vector<Vertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<Batch> batches_{{}};
  std::vector<Piece> pieces_{{}};
  int masks = 0;                                           // that have begun
  std::vector<Rect> clips;
  Plane plane_;
  Affine planeAt{};                                        // where it was when it got its number
  float planePixels = 0;                                   // for a point, then
  Point moved{};                                           // since then, in points: while it is drawn
  size_t planeClip = 0;                                    // the screen, as seen from there: so many clips lie around the plane
  float pixels = 1;
};
