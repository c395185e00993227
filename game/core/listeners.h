#pragma once
#include "game/core/events.h"

namespace EventCenter {
bool isHeard(Event);                                       // whether anybody listens, for what is typed by hand
inline bool EVENT_DEBUG = false;                           // a line in the log for each listener that comes or goes
}  // namespace EventCenter
