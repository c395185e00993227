#include "game/city/BuildingConfig.h"

#include <stdexcept>

#include "game/config/ids.h"

Point BuildingConfig::getBuildingPosition(int type) {
  constexpr float kRaised = 150;
  constexpr struct {
    int type;
    Point at;
  } kPlaces[] = {{BuildingType::HELP, {884, 1250}},
                 {BuildingType::MARKET, {896, 1247}},
                 {BuildingType::PALACE, {1130, 1558}},
                 {BuildingType::COUNSELLOR, {1510, 1567}},
                 {BuildingType::WALL, {2003, 908}},
                 {BuildingType::BARRACKS_MILITIA, {1842, 1345}},
                 {BuildingType::METERIALS_WORKSHOP, {2047, 1213}},
                 {BuildingType::SHOP, {1868, 1152}},
                 {BuildingType::TAVERN, {1677, 1276}},
                 {BuildingType::JU_BAO_PEN, {2212, 1298}},
                 {BuildingType::WAREHOUSE, {1942, 1423}},
                 {BuildingType::BARRACKS_FOOT, {1562, 990}},
                 {BuildingType::BARRACKS_CAVALRY, {1402, 884}},
                 {BuildingType::BARRACKS_ARCHER, {1244, 810}},
                 {BuildingType::LIBRARY, {1407, 1140}},
                 {BuildingType::BLACKSMITH, {1262, 1026}},
                 {BuildingType::WASH, {1022, 980}},
                 {BuildingType::HEROSTAR, {583, 1283}}};
  for (const auto& place : kPlaces)
    if (place.type == type) return place.at + Point{0, kRaised};
  throw std::logic_error(fmt::format("can't get the position of building: {}", type));
}
