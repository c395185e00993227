#pragma once
#include <string_view>

void playGuide(std::string_view script);                   // see script.h. A new one ends the one before
