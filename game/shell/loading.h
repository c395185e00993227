#pragma once
#include <string_view>

// The screen that stands while a session loads.
namespace Loading {
void start();
void setProgress(double startNum, double endToNum);        // with room between them it creeps on, 2 percent a second
void setText(std::string_view caption);
void exit();
}  // namespace Loading
