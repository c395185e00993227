#pragma once
#include "engine/log.h"

// Where a part of the game will be called that is still to come: says so and does nothing.
inline void notBuilt(std::string_view name) { Log::info("{} is not built yet", name); }
