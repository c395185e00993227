#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/canvas.h"

struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t> rgba;                              // rows from the top
};
bool savePng(const Pixels&, const std::string& path);

// The graphics card. Works in a window and without any display.
class Screen {
 public:
  Screen();                                                // in the context that the host has made
  ~Screen();
  void draw(const Canvas&, Size visible, int width, int height);   // into the window, or into the target of read()
  void intoTarget(int width, int height);                  // from now on into memory
  Pixels read();
  int drawCalls() const;                                   // of the last drawing

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
