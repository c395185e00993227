#pragma once
#include "engine/basics.h"
#include "engine/json.h"

bool passesNear(const Json& march, Point centre);          // the straight way between its castles, however far it goes on
