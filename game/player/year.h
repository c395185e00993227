#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"

namespace EventName {
inline constexpr Event SEASON_UPDATE{"season_update"};     // it is another time of the year, or of the day
}

// The time of the year, as the server tells it: "open" is 1 while there are seasons, "season" 1 to 4, "night" 1 by night.
namespace Year {
Json now();                                                // nothing before it is known
int season();                                              // 0: there are none, or it isn't known
void fetch(Fn then = {});                                  // then: only after an answer
}  // namespace Year
