#pragma once
#include "game/ui/run_light.h"

// How the light of a board goes to the cell that was drawn; see runLight().
std::vector<LightStep> lightOverPackets(const std::vector<int>& closed,
                                        int drawn);        // two rounds over those that are closed, and on; none where it is open
std::vector<LightStep> lightOverFrames(int from, int to);  // a board of sixteen, from where it stood last
