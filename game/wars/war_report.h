#pragma once
#include "game/ui/widget.h"

void drawWarReport(const Widget& cell, const Json& fight, int64_t heard);   // a fight of the capital war in a report_item
