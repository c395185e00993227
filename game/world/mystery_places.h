#pragma once
#include <map>
#include <vector>

#include "game/config/spot.h"

// Where each of the places lies: as before, while nothing else has come there; a new one on the first free field.
std::map<int, Spot> settle(const std::vector<int>& places, const std::vector<Spot>& free, const std::map<int, Spot>& before);
