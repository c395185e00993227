#pragma once
#include "game/ui/widget.h"
#include "game/wars/inner_castle.h"

// Paints what lists of houses have in common: icon, img_kind with lbl_kind, name, and what the house is for in pnl_desc. Without a record it is a
// free place.
void drawHouse(const Widget& cell, const House&);
