#pragma once
#include "game/core/events.h"

namespace EventCenter {
bool isHeard(Event);                                       // whether anybody listens, for what is typed by hand
void removeAllEventListenersForEvent(Event);               // nobody hears it any longer, whoever began to
inline bool EVENT_DEBUG = false;                           // a line in the log for each listener that comes or goes
}  // namespace EventCenter
