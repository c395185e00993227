#pragma once
#include "game/core/events.h"

// Free washes of heroes: the server adds one from time to time, up to a dozen.
namespace EventName {
inline constexpr Event HERO_WASH_UPDATE{"hero_wash_update"};
}   // namespace EventName

constexpr int kMostFreeWashes = 12;
int freeWashes();
