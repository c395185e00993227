#pragma once
#include "game/ui/runs.h"

Runs chatBrief(const Json& message);                       // a message of the chat in one line; nothing when nobody has sent it
