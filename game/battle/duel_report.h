#pragma once
#include "game/battle/log.h"
#include "game/ui/widget.h"

// Both sides of a duel in the arena, in a layout that uses "arena_report". Who looks stands on the left.
void drawDuel(const Widget& report, const BattleLog&, bool attacking);
