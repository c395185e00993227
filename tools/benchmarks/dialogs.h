#pragma once
#include <string_view>

void benchDialogs(std::string_view word);   // every dialog whose name holds it, for the first time, over the rich player's city; then out of the game
