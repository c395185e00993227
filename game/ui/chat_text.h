#pragma once
#include <optional>

#include "game/config/spot.h"
#include "game/ui/colors.h"
#include "game/ui/runs.h"

// Texts with marks: chat, mail, reports, notices, the guide. "#" ends a run and begins the next, the sign after it says how that looks:
//   1 to 6   in the colour of a quality
//   cRRGGBB  in that colour
//   P and p  highlighted; delegateMsg2() makes links of those that name a place, like "#P[123,456]#"
// All else is shown as it stands, whoever wrote it.
Runs delegateMsg(std::string_view text, float size = 22, Color = Colors::WHITE);   // on dark grounds
enum class Ground { Dark, Paper };                         // what the colours must stand out from
Runs delegateMsg2(std::string_view text, float size = 22, Color = Colors::WHITE, Ground = Ground::Dark);
Runs delegateMsg3(std::string_view text, float size = 24, Color = {82, 62, 52});   // on light grounds; "|" parts its runs as well
std::string delegateLocation(std::string_view text);       // marks the places that a text names
std::optional<Spot> getLocation(std::string_view text);    // the first place in it, if the map has it
std::string bareLocation(std::string_view text);           // takes away all their brackets, if the first one lies on the map
Color bubbleColor(int64_t bubble, Color otherwise);        // of the letters in it

// What a tap on a place does, and when places take one. The world map and the chat panel put theirs here.
struct PlaceLinks {
  std::function<void(int x, int y, bool openCastle)> visit;   // openCastle: what can be done with the castle that stands there
  std::function<bool()> open;
};
PlaceLinks& placeLinks();
