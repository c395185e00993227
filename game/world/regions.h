#pragma once
#include <optional>
#include <vector>

#include "game/core/events.h"
#include "game/world/land.h"

namespace EventName {
inline constexpr Event REGIONS_CHANGED{"regions_changed"};
}

// The ground around the famous towns of the centre belongs to whoever holds them.
enum class Region { Free, Own, Foreign };
Region regionAt(Spot);                                     // free until the towns are known
const std::vector<Land>& regions();                        // those towns, each with the "range" of its ground
void keepRegions(std::vector<Land> towns);                 // as the answer about the centre lists them

// In an imperial season the centre opens from its edge to its middle: the square that is next, with its first and last field on both axes.
struct ClosedRing {
  int first = 0, last = 0;
  int64_t opens = 0;
};
std::optional<ClosedRing> closedRing(const std::vector<Land>& towns, int64_t now);
