#pragma once
#include "game/heroes/jewels.h"
#include "game/ui/widget.h"

// Paints the parts icon, ground, qua, suit, lv, img_lock and new, as far as the cell has them.
void drawJewel(const Widget& cell, const Jewel&);
void drawGrooves(const Widget& board, const Json& grooves, int chosen);   // on a widget hero_grooves; 0 for none
