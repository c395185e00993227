#pragma once
#include "engine/animation.h"

AnimationPtr castleLook(int level, int state, int skin = 1);   // a player's castle, as it stands on the map
