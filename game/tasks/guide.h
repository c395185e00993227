#pragma once
#include <string_view>

#include "engine/basics.h"

void playGuide(std::string_view script);                   // see script.h. A new one ends the one before
void afterSpeech(std::string_view box, Fn then);           // who speaks in "guide_n1" or "guide_n2": another thing follows the tap
