#pragma once
#include "engine/draw/canvas.h"

// The triangles of a picture as the simplest program would draw them: one buffer, one texture, one call. What drawing costs at least.
class BareBatch {
 public:
  BareBatch();                                             // in the context of a Screen
  void draw(const Canvas&, Size visible, int width, int height) const;   // over what the target shows

 private:
  unsigned program = 0, texture = 0, array = 0, vertices = 0, indices = 0;
};
