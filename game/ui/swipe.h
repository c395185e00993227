#pragma once
#include "game/ui/widget.h"

// A row of a list that a finger pulls to the left, off what lies below it. It stays pulled so far, or goes back; a tap on a pulled one closes it.
void onSwipe(const Widget& row, float far, Fn tapped);
void closeSwipe(const Widget& row);                        // at once: before the row shows something else
