#pragma once
#include "engine/json.h"

// What the server says of a building or a field, or of the work on one; nothing where there is none.
struct Building {
  Json row{};

  static constexpr std::string_view kType = "building_type", kPos = "building_pos", kLevel = "building_level";   // for rows::find() and changes
  explicit operator bool() const { return static_cast<bool>(row); }
  int type() const { return row[kType].as<int>(); }
  int pos() const { return row[kPos].as<int>(); }
  int level() const { return row[kLevel].as<int>(); }
  int64_t left() const { return row["finish_left_ts"].whole(); }   // seconds of the work; below 0 until its end has been fetched
};

// The player's own: the buildings of his city, and the fields that bring in resources. Changes between two replies are our own.
namespace PropertyInfo {
Json getBuildingInfoByPos(int pos);
Json getBuildingInfoByType(int type);
int getBuildingLvByType(int type);                         // 0 without one
bool hasBuilding(int type);                                // above level 0
void setBuildingLvByType(int type, int level);
void deleteBuildingByPos(int pos);

// A field's position is 100 times its type and its number there: 102 is the second one for silver.
Json getResBuildingInfoByPos(int pos);
void setResBuildingInfo(const Json& fields);               // all of them
void setResBuildingInfoByType(int type, const Json& fields);
void setResBuildingInfoByInfo(const Json& field);          // in place of the one at its position
void gainOneResBuilding(int pos), gainAllResBuilding();    // harvested
}  // namespace PropertyInfo
namespace Uinfo {
using PropertyInfo::getBuildingLvByType, PropertyInfo::hasBuilding;
Json getBinfoByPos(int pos);                               // a building or a field
}  // namespace Uinfo
