#pragma once
#include "game/ui/widget.h"

Widget createButton(Point at, const std::string& title, Fn call);            // a small one over all screens, until the session ends
