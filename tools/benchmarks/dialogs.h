#pragma once
#include <string_view>

void benchDialogs(std::string_view word);   // each whose name holds it, for the first time, over the rich player's city; then the logout
