#pragma once
#include <vector>

#include "tools/painter/painted.h"
#include "tools/painter/table.h"

// Draws on all cores. The same drawing under several names is drawn once.
std::vector<Painted> paintAll(const std::vector<Drawing>&);
