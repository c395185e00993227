#pragma once
#include "game/net/ask.h"

// Spreads questions over time: of each command one every two seconds, in the order they came. The first one goes at once.
namespace CommandPool {
void addCommand(Request, OnReply done = {});
}
