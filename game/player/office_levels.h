#pragma once
#include <array>

// The player's levels that open the places of a hero office.
inline constexpr std::array kTreasuryLevels{0, 75, 80, 85}, kGuardLevels{0, 100, 105, 110};
