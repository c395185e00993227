#pragma once
#include <cstdint>

// How many of each item the player has, until the whole of his state is kept.
namespace Holdings {
int64_t count(int item);
void set(int item, int64_t count);
}  // namespace Holdings
