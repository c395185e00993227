#pragma once
#include "engine/action.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

ActionPtr flyAround(double seconds, Point from, Point bend, Point to);   // in a curve, towards the bend at first

void flyIn(Scope&, const Widget&, Fn then = {});           // from the middle of the window to its place; no touches meanwhile

// A copy of something flies over the screen to the middle of another part, is as large as scale says there, and is gone then.
void flyCopy(Scope&, const Widget& screen, const Widget& what, const Widget& to, double seconds, float scale = 1, Fn then = {});
