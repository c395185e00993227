#pragma once
#include <array>
#include <vector>

#include "engine/json.h"

// What the city yields in an hour and where that comes from, as the office shows it.
struct OutputRow {
  const char* name = "";
  enum { Base, Bonus, Hired, Total } kind{};               // Hired: of a talent
  std::array<int64_t, 4> amounts{};                        // of silver, wood, food and iron
};
// sources: the server's list of {name: {"1": 18400, "2": ...}}. territory: whether the player's castle has a share in that.
std::vector<OutputRow> outputRows(const Json& sources, bool territory);
