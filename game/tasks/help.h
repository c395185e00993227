#pragma once
#include <vector>

#include "engine/json.h"

Json neighbourOf(const std::vector<Json>& pages, int64_t id, int way);   // the nearest page above or, with -1, below that id; nothing at the end
int64_t helpStage(const Json& activity);                   // which page of its help holds now
