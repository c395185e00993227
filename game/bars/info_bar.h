#pragma once
#include "game/ui/widget.h"

// The bar above the city: who the player is and what he has.
namespace PlayerInfoBar {
Widget part(std::string_view name);                        // for what others show in it
void showVip(bool visible);                                // the crest of his VIP level, over the map of an area
void showTili(bool visible);                               // his stamina, once there is something to spend it on
}  // namespace PlayerInfoBar
