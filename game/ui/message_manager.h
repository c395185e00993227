#pragma once
#include <functional>

#include "game/ui/colors.h"
#include "game/ui/runs.h"

// The short messages that rise in the middle of the screen, at most five, and never take a touch.
namespace MessageManager {                                 // items that fly: items/item_flights.h
void show(std::string_view text, Color = DarkWindowTxtColor::GREEN, float size = 25);
void show(const Runs&);                                    // in one line, while the screen is wide enough
void showRTE_ADV(const std::vector<Runs>&);                // rows on a dark ground, from below upwards
void showRTE_ADV2(const std::vector<Runs>&);               // on a wide band
void show_CRITICAL(const std::vector<int64_t>&);           // by how many times a harvest was larger
void purgeMessages();
bool isSpeaking();                                         // one has come a moment ago, and can't have been read yet
bool isPresenting();                                       // a reward or other good news shows
void waitFor(std::function<bool()> shows);                 // in this session they wait while it does, as for dialogs with .presents

// One line that runs across the upper part of the screen, above dialogs. Each kind waits for its turn; a touch ends the one that runs.
void showSystemBroadcast(const Runs&);
void showPlayerBroadcast(const Runs&);                     // runs twice when nothing waits
void stopSystemBroadcast();                                // those that wait never run
bool isBroadcasting();                                     // one of the system runs
}  // namespace MessageManager
