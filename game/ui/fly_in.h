#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

void flyIn(Scope&, const Widget&, Fn then = {});           // from the middle of the window to its place; no touches meanwhile
