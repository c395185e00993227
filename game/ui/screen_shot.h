#pragma once
#include "game/ui/widget.h"

// Pictures to be shared outside the game.
bool shotWithClean(const Widget&, std::string_view file);  // as a PNG in the client's own folder; whether that worked
void drawQrCode(const Widget& image, std::string_view text);
