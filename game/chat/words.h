#pragma once
#include "game/ui/runs.h"

// A message of the chat with who says it.
Runs speakerOf(const Json& message);                       // the line above the bubble: office, level, name and area
Runs chatBrief(const Json& message);                       // all of it in one line; nothing when nobody has sent it
Runs worldCall(const Json& message);                       // as it runs across the screen
