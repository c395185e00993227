#pragma once
#include <string>

void benchWindow(const std::string& size);                 // the share of a core that the city takes in a window, while the player looks at it
