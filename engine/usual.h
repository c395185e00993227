#pragma once
// Precompiled for every file. Only what nearly all of them need and what hardly ever changes.
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/basics.h"
#include "engine/json.h"
