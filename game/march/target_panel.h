#pragma once
#include "game/march/path.h"
#include "game/ui/runs.h"
#include "game/world/land.h"

// Where heroes are sent, on every screen that sends some: the part march_target of its layout.
struct Target {
  Land land{};
  MarchPath path{};
  std::string name{};
  const char *sign = "", *end = "";                        // pictures: what the place is to him, and what they do at the end of the road
  bool atOnce = false;                                     // they are there without a march
  Runs more{};                                             // behind the time
};
void drawTarget(const Widget& panel, const Target&);

MarchPath wayTo(const Land&);                              // from the player's castle
