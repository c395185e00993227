#pragma once
#include <string>
#include <vector>

#include "tools/painter/painted.h"

void drawContactSheet(const std::vector<Painted>&, const std::string& file);
