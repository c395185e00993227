#include "game/ui/screen_fit.h"

#include "engine/director.h"
#include "game/config/screen.h"

float windowDrop() {
  const Size frame = director().fit().frame;
  const double ratio = static_cast<double>(frame.height) / frame.width;
  if (ratio <= FULL_SCREEN_SIZE_RATE) return 0;
  if (ratio >= SHADE_SCREEN_SIZE_RATE) return SCREEN_Y_OFFSET;
  const float missing = SHADE_SCREEN_SIZE.height - static_cast<float>(std::ceil(CANVAS_WIDTH * ratio));
  return SCREEN_Y_OFFSET * (1 - missing / (SHADE_SCREEN_SIZE.height - FULL_SCREEN_SIZE.height));
}

void resetWindowPos(Widget window, Point start) {
  if (const float drop = windowDrop(); drop != 0) window.place({start.x, start.y + drop});
}

void expandUIBackground(Widget root) {
  if (GetScreenHeightDis() > 0) root.size(WIN_SIZE());
}

void itemAdaptPhoneSize(const std::vector<Widget>& parts) {
  const float more = GetScreenHeightDis();
  if (more == 0) return;
  for (const Widget& part : parts) part.size({part.size().width, part.size().height + more});
}
