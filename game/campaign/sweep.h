#pragma once
#include "game/campaign/rules.h"
#include "game/ui/widget.h"

// What a mission brings, without the fight: as often as the player's stamina allows, up to five times at once.
namespace campaign {
void sweep(const Mission&);                                // then the page of the result shows
std::string sweepTitle(const Mission&);                    // of the button: "扫荡3次"
void writeStamina(const Widget& panel);
bool hasCabinet();                                         // without one those on duty learn from it
}  // namespace campaign
