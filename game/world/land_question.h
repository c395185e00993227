#pragma once
#include <functional>

#include "game/core/scope.h"
#include "game/world/land.h"

// What stands on these fields, with the names that the configuration gives to towns. A refusal is told, and comes as an empty list.
struct LandQuestion {
  std::vector<Spot> fields{};
  std::optional<Spot> view{};                              // the map tells where it looks
  bool isQuiet = false;                                    // he isn't held up meanwhile; never by the map
  std::function<void(bool ok)> ended{};
};
void askLands(Scope&, LandQuestion, std::function<void(const std::vector<Land>&)> then);
std::vector<Land> readLands(const Json& rows);             // without fields that only belong to a larger town
