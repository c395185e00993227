#pragma once
#include "game/chat/message.h"
#include "game/ui/runs.h"

// A message of the chat with who says it.
Runs speakerOf(const Message&);                            // the line above the bubble: office, level, name and area
Runs chatBrief(const Message&);                            // all of it in one line; nothing when nobody has sent it
Runs worldCall(const Message&);                            // as it runs across the screen
