#pragma once
#include <string_view>

void playGuide(std::string_view script);                   // see script.h. A new one ends the one before
void guideNewKing(int step);                               // what the king of a new state is led through
