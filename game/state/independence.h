#pragma once
#include "engine/json.h"

// How a state gets a king of its own, as far as the player takes part: the record STATEINDEPENDENCE.
struct Independence {
  Json row{};

  int step() const { return row["guide_step"].as<int>(); } // a KingStep
  bool isCrowned() const { return row["is_enthrone"].whole() == 1; }
  bool isFirst() const { return row["first_enthrone"].whole() == 1; }   // king of this state
};
