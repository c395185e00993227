#pragma once
#include "game/ui/widget.h"

// The building queues at the edge of the city, a row each: what they build and how long it takes, and the way there.
namespace BuildingTeam {
void createPanel();
void drawPanel();                                          // each second, and whenever the queues have changed
void gotoRandomBuilding_public();                          // to the next building worth upgrading; after the last to the first
Widget listUI(int team);                                   // the row of a queue, for the guides
}  // namespace BuildingTeam
