#pragma once
#include "game/player/activity.h"
#include "game/unrest/unrest.h"

inline Unrest unrest(Unrest::Id id) { return {Uinfo::getActivityInfo(id)}; }   // as the player is told of it
