#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// One panel of a page makes room for another, which comes from the other side. When the page goes before that, all is as if they had arrived.
void slide(Scope&, const Widget& leaving, const Widget& coming, Point by);
