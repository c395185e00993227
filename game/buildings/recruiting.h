#pragma once
#include "game/items/items.h"

// What a barracks makes of so many minutes, and what that takes, as technologies, skins and activities have it now.
struct Recruiting {
  double speed = 0;                                        // soldiers a minute
  double food = 0;                                         // for each of them
  int64_t silver = 0;                                      // in fifths of a coin; the militia camp alone asks for it
  int longest = 0;                                         // minutes at a time

  int64_t soldiers(int minutes) const;
  Items cost(int minutes) const;                           // food first
};
Recruiting recruitingAt(int barracks, int troop, const Json& camp, int64_t saved);   // camp: as the server has it; saved: food for each, by skins

int basicRecruiting(int troop);                            // minutes, before they are extended in one of the barracks
int64_t recruitingExtension(int level);                    // by how many seconds; 0 for no such level

// A slider from five minutes up, in steps of five.
int minutesAt(double percent, int longest);
double percentAt(int minutes, int longest);
