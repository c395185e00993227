#pragma once
#include <string>

#include "game/core/flow.h"

// A card that shows the player what is new to him, above the main screen and below all dialogs. Once he has taken it and seen what follows, the next
// one comes.
struct Unlocked {
  std::string title{}, text{}, picture{};
  bool isBuilding = false;                                 // pictures of features have their own size
};
void showCard(const Unlocked&, Step taken);
Unlocked newBuilding(int building), newFeature(int feature);   // FeatureType
