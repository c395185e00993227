#pragma once
#include <vector>

#include "engine/basics.h"

// How a frame of the device shows the scene. Frame: device pixels; visible: design points the frame shows; scene: the design size.
struct ScreenFit {
  Size frame, visible, scene;
  Point offset;                                            // where the scene stands in the visible area
  float scale = 1;                                         // device pixels for one design point
  Rect filled;                                             // of the visible area; the rest stays black
  std::vector<Rect> bars() const;                          // that rest
};
ScreenFit fitScreen(Size frame);
ScreenFit fitScreen(Size frame, Size scene);               // one that was made for another frame
Size startSize(Size wanted, Size room);                    // of a window: as large as wanted, or as there is room for
