#pragma once

// The bar above the city: who the player is and what he has.
namespace PlayerInfoBar {
void showTili(bool visible);                               // his stamina, once there is something to spend it on
}  // namespace PlayerInfoBar
