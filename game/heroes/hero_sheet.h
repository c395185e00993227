#pragma once
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "game/ui/widget.h"

// A hero who is none of the player's, in a layout with his figure above a "hero_sheet".
void drawSheet(const Widget& ui, const Hero&, const Growth&);
