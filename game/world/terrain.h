#pragma once
#include <cstdint>

#include "game/config/spot.h"

// The land as it was before anybody built there. A rule of x and y and nothing else, so that the map and the local game agree on it.
struct Terrain {
  enum Side : uint8_t { NW = 1, NE = 2, SE = 4, SW = 8 };  // towards x - 1, y + 1, x + 1, y - 1
  enum class Soil : uint8_t { Grass, Meadow, Moss, Sand, Rock, Heath, Acre };
  enum class Growth : uint8_t { None, Orchard, Rocks, Reeds, Grove, Bamboo, Forest, Pines, Hill, Peak, Mountain, Boat, Cart };

  Soil soil = Soil::Grass;
  Growth growth = Growth::None;
  bool lake = false;
  uint8_t river = 0, road = 0;                             // the sides on which they go on; a river under a road has a bridge
  uint8_t inflow = 0;                                      // those from which the river's water comes

  bool isFree() const { return !lake && !river && !road && growth < Growth::Hill; }   // somebody may settle there, once the trees are felled
};
Terrain terrain(Spot);
float lotOf(Spot, int seed);                               // from 0 to 1, always the same for a field: whatever else its place decides
Spot siteOf(const Json& town);                             // a row of the configuration, which counts the fields within its area
