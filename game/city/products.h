#pragma once
#include <string>

// What is made in a building: how that looks, what may end it sooner, and how the player gets it.
struct Maker {
  int building;
  const char* seal;                                        // of the work
  const char *loot = "", *talent = "";                     // the buttons to end it sooner: with what monsters left, by a hired talent
  int lootKind = 0;
};
const Maker* makerOf(int building);                        // null: nothing is made there
std::string productPicture(int building);                  // of what waits there
void collect(int building);
