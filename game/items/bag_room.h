#pragma once
#include "engine/json.h"

// The room in a part of the bag, as the server tells it; nothing where an answer leaves it out.
struct BagRoom {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row["maxCell"]); }
  int64_t used() const { return row["usedCell"].whole(); } // places
  int64_t most() const { return row["maxCell"].whole(); }
  bool canGrow() const { return row["isBuy"].whole() == 1; }
  int64_t price() const { return row["needGold"].whole(); }   // of more, in gold
};
