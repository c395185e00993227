#pragma once
#include <string>
#include <string_view>

#include "engine/json.h"

// Usage statistics, for builds whose host collects them.
namespace TalkingData {
void doLogger(std::string_view event, std::initializer_list<Json> arguments);
inline void setAccount(const std::string& id) { doLogger("setAccount", {id}); }   // "7_70012": server and player
inline void setGameServer(const std::string& name) { doLogger("setGameServer", {name}); }
inline void setLevel(int level) { doLogger("setLevel", {level}); }
}  // namespace TalkingData
