#pragma once
#include <optional>

#include "server/player.h"

namespace server {

// What makes heroes better: experience, pills and breakthroughs.
Json teach(Player&, int64_t hero, int64_t exp);            // he rises, up to the lord's level; the answer is the row of a reward
std::optional<Json> feed(Player&, int64_t item, int64_t count, int64_t hero);   // the answer; nothing for what is no pill

}  // namespace server
