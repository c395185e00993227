#pragma once
#include "game/ui/widget.h"
#include "game/world/land.h"

// How lands are called and drawn, on the map and in windows.
std::string titleOf(const Land&);                          // "Lv.4 小沛"
Color titleColorOf(const Land&);                           // on dark wood
NodePtr landLook(const Land&);                             // as it stands on the map, with its lower edge on the lower corner of its fields
int lookSide(const Land&);                                 // so many fields it takes: cities of a season grow on their ground
void drawLand(const Widget& place, const Land&);           // the same in a window, in place of what stood there: "place" of land_view
