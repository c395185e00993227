#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/net/ask.h"
#include "game/world/land.h"

// The 25 areas of the world, by Spot::area(). Many are closed at first; a state opens them with its level and its victories.
namespace Areas {
Json record(int area);                                     // "ustate" holds it, its seat stands at pos_x, pos_y; nothing before it is known
bool isOpen(int area);                                     // the view may jump there
bool isOpenForCastles(int area);
std::string name(int area);                                // "豫州"
int at(Point place);                                       // places between two fields belong to the further one
Point middle(int area);
}  // namespace Areas

int holderOf(const Land&);                                 // the state, 1 to 3; else 0

// What the small maps show of an area: its towns or its castles, as the server lists them.
struct AreaLands {
  int area = -1;                                           // nothing where the server keeps it to itself
  std::vector<Land> lands{};
  std::optional<Spot> seat{};                              // the town that rules it
  int holder = 0;                                          // the state that has that, or 0

  bool isSeat(const Land& land) const { return seat == land.spot(); }
};
AreaLands readArea(const Reply&);
Request townsOf(int area);                                 // neither of them holds the player up
Request landsOf(int area, LandType::Id);
