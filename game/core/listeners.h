#pragma once
#include "game/core/events.h"

namespace EventCenter {
bool isHeard(Event);                                       // whether anybody listens, for what is typed by hand
}
