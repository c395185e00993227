#pragma once
#include "engine/json.h"

// How a field of the city is opened: a row of the table.
struct FieldOpening {
  Json row{};

  int way() const { return row["unlock_type"].as<int>(); } // a ResourceFieldItem::Way
  Json condition() const { return row["unlock_condition"]; }   // the plans that it takes, or the story that does it
};
