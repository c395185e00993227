#pragma once
#include "engine/basics.h"

// A tool for developers that lies over all screens. It enters itself, so a build without game/tools has none:
// const Tool entry{Config::ENABLE_MEM_DEBUG, show};
struct Tool {
  Tool(const bool& isOn, Fn show);                         // show: puts it on the running scene, if it isn't there
};
void showTools();                                          // those that are switched on: then, and whenever the scene has been emptied
