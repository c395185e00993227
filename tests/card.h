#pragma once
#include "engine/draw/screen.h"
#include "engine/host/window.h"

// Draws with the graphics card, or with what stands in for it. One for all tests, and never closed, since the driver doesn't clean up.
struct Card {
  Window window{{.size = {16, 16}, .hidden = true}};
  Screen screen;

  static Card& one() {
    static Card& all = *new Card;
    return all;
  }
};
