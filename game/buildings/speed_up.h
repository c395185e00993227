#pragma once
#include "game/items/remedy.h"
#include "game/ui/managers.h"

// Shortens the work at a place, or brings what it lacks. job: its row. kind: what the field becomes, when it changes its kind.
inline void openSpeedUp(const Json& place, WAY_TYPE::Id job, int kind = 0) { openDialog("bd_speed_up", place, job, kind); }
