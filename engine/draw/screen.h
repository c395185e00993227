#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/draw/pixels.h"

bool savePng(const Pixels&, const std::string& path);

class Filler;

// Draws in a window and without any display, by the graphics card or, where the host has opened none, by the processor. One in a program,
// since the pages of the atlas are sent once.
class Screen {
 public:
  Screen();
  explicit Screen(std::unique_ptr<Filler>);                // of engine/draw/filler.h
  ~Screen();
  // Into the window, or into the target of read(), which keeps its picture: there only what has changed since is drawn.
  // The boxes that are new, in pixels from the lower left.
  std::vector<Rect> draw(const Canvas&, Size visible, int width, int height);
  void intoTarget(int width, int height);                  // from now on into memory
  void into(const Pane&);                                  // from now on there; only without a graphics card
  const Pixels& read();                                    // of the target, until the next drawing
  Pixels shoot(const Canvas&, Size visible, int width, int height);   // aside: window and target are as before
  int drawCalls() const;                                   // of the last drawing
  static Screen* present();                                // the one there is, or nothing

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

// A tree as it would look in the scene, of its root's size and transparent where it draws nothing. Wholly transparent without a screen.
Pixels pictureOf(Node& tree, float pixelsPerPoint = 1);
