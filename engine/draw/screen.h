#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/draw/pixels.h"

bool savePng(const Pixels&, const std::string& path);

// The graphics card. Works in a window and without any display. One in a program, since the pages of the atlas are sent once.
class Screen {
 public:
  Screen();                                                // in the context that the host has made
  ~Screen();
  // Into the window, or into the target of read(), which keeps its picture: there only what has changed since is drawn.
  // The boxes that are new, in pixels from the lower left.
  std::vector<Rect> draw(const Canvas&, Size visible, int width, int height);
  void intoTarget(int width, int height);                  // from now on into memory
  Pixels read();                                           // of the target
  Pixels shoot(const Canvas&, Size visible, int width, int height);   // aside: window and target are as before
  int drawCalls() const;                                   // of the last drawing
  static Screen* present();                                // the one there is, or nothing

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

// A tree as it would look in the scene, of its root's size and transparent where it draws nothing. Wholly transparent without a card.
Pixels pictureOf(Node& tree, float pixelsPerPoint = 1);
