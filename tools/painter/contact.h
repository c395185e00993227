#pragma once
#include <string>
#include <vector>

#include "tools/painter/sheets.h"

void drawContactSheet(const std::vector<Painted>&, const std::string& file);
