#include "game/config/screen.h"

#include "engine/director.h"

Size WIN_SIZE() { return director().fit().scene; }

float GetScreenHeightDis(Size scene) {
  return static_cast<double>(scene.height) / scene.width > DEFAULT_SCRENN_SIZE_RATE ? scene.height - CANVAS_HEIGHT : 0;
}
