#pragma once
#include "game/items/remedy.h"
#include "game/ui/managers.h"

// Shows what makes the work at a place shorter. place: its row. kind: what the field becomes, when it changes its kind.
inline void openSpeedUp(const Json& place, WAY_TYPE::Id job, int kind = 0) { openDialog("bd_speed_up", place, job, kind); }
