#pragma once
#include "game/ui/widget.h"

void hangDrapes(const Widget& ui);                         // "drape_1" and "drape_2", in the colours of his state
