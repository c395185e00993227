#pragma once
#include <string_view>

// The red points of the main bar: what waits behind its buttons.
void showCalls();
void callTo(std::string_view button);                      // "!" until it is tapped; "more" calls as well
void callToMore(bool on);
