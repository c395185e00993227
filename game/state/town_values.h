#pragma once
#include <string_view>

int townValue(std::string_view name);                      // of a famous town, to the state that holds it in a season; 0 for others
