#pragma once
#include <string_view>

#include "engine/json.h"

// Usage statistics, for builds whose host collects them.
namespace TalkingData {
void doLogger(std::string_view event, std::initializer_list<Json> arguments);   // "setAccount", "onReward"
}
