#pragma once
#include "game/player/task.h"

Task worldMission();                                       // the goal of the world that counts now; nothing without one
std::string missionPicture(int step);                      // its medal
