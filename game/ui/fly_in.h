#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

void flyIn(Scope&, const Widget&, Fn then = {});           // from the middle of the window to its place; no touches meanwhile

// A copy of something flies over the screen to the middle of another part, is as large as scale says there, and is gone then.
void flyCopy(Scope&, const Widget& screen, const Widget& what, const Widget& to, double seconds, float scale = 1, Fn then = {});
