#pragma once
#include "game/ui/widget.h"

// After a list was filled with no rows: it doesn't say that there are none either, for the server hasn't told yet. The next filling ends that.
void sayNothing(const Widget& list);
