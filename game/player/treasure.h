#pragma once
#include "engine/json.h"

void keepMyDig(const Json& record);                        // for Uinfo::getMyDig(): the fifth element of "getUserStateDinner"
