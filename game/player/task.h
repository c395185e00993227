#pragma once
#include <vector>

#include "engine/json.h"
#include "game/core/rows.h"

// One of the player's tasks, as the server sends it.
struct Task {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int type() const { return row["type"].as<int>(); }
  bool finished() const { return row["finished"].whole() > 0; }
  std::vector<int64_t> need() const { return numbers(row["typeneed"].text(), '|'); }       // what that is depends on the type
};
