#pragma once
#include "game/core/scope.h"
#include "game/items/items.h"

// What the bag tells of an item, and does with it. The shop does the same with what has just been bought.
void describeItem(const Widget& ui, int item);             // in the parts thing, lbl_name, pnl_desc and pnl_desc2
Runs limitsOf(int item, float size);                       // who may use it, in red
void useItem(const Item&, Fn then = {});                   // or leads to where it is used. then: it is used up, and its gains are there
void keepBagRoom(const Json& room);                        // as the server told it with an answer
