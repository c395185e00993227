#pragma once
#include "engine/json.h"

// What the player has, until the whole of his state is kept.
namespace Holdings {
int64_t count(int item);
void set(int item, int64_t count);
Json portrait(int64_t photo);                              // its quality and note, as the server describes it
Json bubble(int64_t bubble);
}  // namespace Holdings
