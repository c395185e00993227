#pragma once
#include "engine/json.h"

// A fight for pictures and tests of the screens that show one: two lords in the field, or a mission of the campaign.
Json sampleFight(const char* kind = "wild", bool won = true);
