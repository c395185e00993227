#pragma once
#include <string>

void benchWindow(const std::string& size);                 // the share of a core that the game takes in a window, at rest and under a finger
