#pragma once
#include <string_view>

// Whether the player may give that name to himself, his state or a city; else he is told why not. The server says what else is wrong.
bool mayBeName(std::string_view name, const char* whenEmpty);
