#pragma once
#include <set>
#include <string_view>

#include "game/world/land.h"

// Who taps a land, and how things stand there besides what its record says.
struct Asker {
  Spot castle{};                                           // his own
  int state = 0, office = 0;
  bool imperial = false;                                   // states fight for every field of the centre
  bool unrest = false;                                     // the bosses' troops stand before the capital
  bool banquet = false;                                    // after a war over the capital: treasures lie around it
  bool canMove = false;                                    // castles may move into this area
  bool isWarTarget = false;                                // states gather against it
  bool isFirstWar = false;                                 // for the capital nobody has fought yet
};
Asker askerOf(const Land&);                                // the player, as things stand now

// What he can do there: the parts of the window around the land.
std::set<std::string_view> castleButtons(const Land&, const Asker&);
std::set<std::string_view> detailButtons(const Land&, const Asker&);   // the same in the window that tells all about a town: its wars, and its lord
