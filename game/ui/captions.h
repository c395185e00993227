#pragma once
#include <functional>
#include <vector>

#include "game/ui/widget.h"

// Captions that lie on a map, and move with it below bars and buttons. One that these, the edge of the screen or a caption above it would cover
// fades, and comes back when it is free. Each child of a layer is a caption; the highest layer comes last.
// buildings: what the captions of the lowest layer must not lie across, in points of the map.
void keepReadable(const Widget& map, std::vector<Widget> layers, std::function<std::vector<Rect>()> buildings = {});
