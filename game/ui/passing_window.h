#pragma once
#include "game/ui/runs.h"

// A window with one button that closes by itself after five seconds. read: he has tapped the button; closed: it has gone, however that came.
void mention(Scope&, const Runs&, Fn read = {}, Fn closed = {});
