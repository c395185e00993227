#pragma once
#include "game/ui/question.h"

// What the player must have reached before a feature opens to him.
struct Gate {
  int level = 0, vip = 0, office = 0, mission = 0;
  int building = 0, buildingLevel = 0;
  int tech = 0;                                            // that one, or a higher one of its class
  const char* text = "";                                   // what to say else, with {1} for the number that he lacks: "{1}级开放"
};
bool allowed(const Gate&, Tell = Tell::Toast);             // Silent only asks
