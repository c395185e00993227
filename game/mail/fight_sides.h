#pragma once
#include "game/battle/log.h"
#include "game/ui/widget.h"

// Both who fought, in a layout that uses "fight_sides": themselves, what is left of their soldiers, and how each hero did.
struct FightSide {
  Party party{};
  std::string head{};                                      // his picture
};
struct SidesLook {
  bool defendersFirst = false;                             // the player's own side stands on the left
  bool owners = false;                                     // whose heroes they are, where many fought together
};
void drawSides(const Widget& ui, const FightSide& attackers, const FightSide& defenders, SidesLook look = {});
std::string headOf(const Json& kind, const Json& photo);   // 1: a player's; 1000: a hero's; else a sign
