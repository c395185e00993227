#pragma once
#include "engine/json.h"

// What the server keeps of the player for an activity, or for a part of it: how far he is, or what he has taken.
struct ActivityRecord {
  Json row{};

  int64_t part() const { return row["atype"].whole(); }
  Json value() const { return row["avalue"]; }
};
