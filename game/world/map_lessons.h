#pragma once
#include "engine/basics.h"

// What a young lord is told of the map when he first meets it, each once.
enum class MapLesson { None = 0, Town = 2, Resource = 3, AreaMap = 4 };   // the device keeps these numbers
void explainFirst(MapLesson, Fn then);                     // then: at once where there is nothing to tell
