#pragma once
#include "game/ui/widget.h"

// A row of a list that a finger pulls to the left, off what lies below it. It stays pulled so far, or goes back; a tap on a pulled one closes it.
// What lies below shows only then: through a row that fades in, it would be seen.
void onSwipe(const Widget& row, const Widget& below, float far, Fn tapped);
void closeSwipe(const Widget& row, const Widget& below);   // at once: before the row shows something else
