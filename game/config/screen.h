#pragma once
#include "engine/basics.h"

// Layers of the running scene.
namespace ZORDER {
// clang-format off
enum Id : int {
  DEFAULT = 0, MAIN_BTN = 5, INFO_BAR = 6, NEW_FEATURE = 7, TIP = 15, DIALOG = 20, ITEM_SELECT = 25, LOADING = 30, NET_BLOCK = 45,
  INFO_WINDOW = 48, ALERT = 50, MESSAGE = 100
};
// clang-format on
}  // namespace ZORDER
constexpr int GetTopZOrder() { return ZORDER::MESSAGE; }

// The design canvas, and the ratios that part ordinary, tall and very tall screens.
inline constexpr float CANVAS_WIDTH = 750, CANVAS_HEIGHT = 1334, SCREEN_Y_OFFSET = -25;
inline constexpr Size FULL_SCREEN_SIZE{750, 1502}, SHADE_SCREEN_SIZE{750, 1552};
inline constexpr double DEFAULT_SCRENN_SIZE_RATE = 1334.0 / 750, FULL_SCREEN_SIZE_RATE = 1502.0 / 750, SHADE_SCREEN_SIZE_RATE = 1552.0 / 750;
Size WIN_SIZE();                                           // of the running scene
float GetScreenHeightDis(Size scene = WIN_SIZE());         // how much taller than the canvas it is; 0 on ordinary screens

inline constexpr int INFOWINDOW_FONTSIZE = 28;
