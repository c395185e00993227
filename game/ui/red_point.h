#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// The red point at the corner of a button: "look here". 0 hides it.
inline constexpr int kCall = -1;                           // "!" in place of a number
void redPoint(const Widget&, int count);
void redPoint(Scope&, const Widget&, std::initializer_list<Event> on, std::function<int()> count);   // asked now, and again with each of the events
