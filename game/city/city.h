#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// The map of the player's city, on which everything in it stands. What belongs to one place is reached through BuildingManager.
namespace City {
constexpr double kGoSeconds = 0.5;                         // to another place on it
Widget map();                                              // once it has been loaded
void refreshBuildingInfoOnly(Scope&, Fn then);             // from the server. then: when what is new stands there, also after a failure
void gotoPosition(Point onMap, Fn arrived = {}, double seconds = kGoSeconds);   // brings it to the middle; arrived: also when something stops it
// Leads the player to a building and one of its buttons, "in", "up", "speedup" or "speedup2", and presses that. argument: for what it opens.
void findItemAndDo(int pos, std::string_view button, const Json& argument = {}, bool press = true);
}  // namespace City
