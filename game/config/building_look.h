#pragma once
#include <string>

#include "game/config/lookups.h"

// How a building or a field is called and drawn, whatever its level: a row of the table.
struct BuildingLook {
  Json row{};

  static BuildingLook of(int building) { return {ConfigData::getDrawInfo(building)}; }
  std::string picture() const { return row["desc2"].text(); }
};
