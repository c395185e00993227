// Fills the pixels of a screen. There are two ways, which draw the same: the graphics card, or where there is none the processor. Only the
// screen knows them.
#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/draw/pixels.h"

struct Drawing;

class Filler {
 public:
  class Target {                                           // a picture that stays in memory
   public:
    virtual ~Target() = default;
    virtual const Pixels& read() = 0;                      // until the next drawing
    virtual bool canMove() const { return false; }
    virtual void move(int /*right*/, int /*up*/) {}        // all that it shows, by pixels
  };
  virtual ~Filler() = default;
  virtual void fitPages() = 0;                             // to those that the atlas has
  virtual void send(const AtlasSpot&, std::vector<uint32_t> pixels) = 0;
  virtual void forget(const AtlasSpot&) {}                 // it has gone from the atlas; where pages are common ones, others write over it
  virtual std::unique_ptr<Target> target(int width, int height) = 0;
  virtual std::unique_ptr<Target> targetIn(const Pane&) { return nullptr; }   // draws there
  virtual int draw(const Drawing&, Target*) = 0;           // without a target: into the window. How many calls it took
};

// All of a picture, or the parts of it that are new.
struct Drawing {
  struct Step {                                            // triangles of one look and one page
    const Canvas::Batch* batch;                            // that begins here; nothing: it goes on
    uint16_t look, page;
    size_t first, count;                                   // indices
  };
  struct Part {
    Rect box;                                              // in pixels from the lower left
    bool hasGround;                                        // it is filled wholly; else it has to be emptied first
    std::vector<Step> steps;
  };
  const std::vector<Vertex>& corners;
  Size visible, pixels;
  std::vector<uint32_t> indices{};                         // part after part
  std::vector<Part> parts{};
  bool hasMasks = false;
  int right = 0, up = 0;                                   // pixels, from the corners of a plane to where it shows
  Filler::Target* below = nullptr;                         // what a part without ground begins with; else it is empty
};

std::unique_ptr<Filler> cardFiller();                      // in the context that the host has made
std::unique_ptr<Filler> processorFiller();                 // has no window, only targets
