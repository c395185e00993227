#pragma once
#include <string>

#include "tools/sounds/mix.h"

void writeWav(const std::string& path, const Mix&);        // short sounds: nothing to unpack when a finger waits
void writeOgg(const std::string& path, const Mix&);        // music, which is read while it plays
