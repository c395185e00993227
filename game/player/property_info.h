#pragma once
#include <string_view>

#include "engine/json.h"

// The player's economy: resources, the fields that bring them in, and the buildings of the city. Changes between two replies are our own.
namespace PropertyInfo {
void setResInfo(Json resInfo);                             // num_coin, num_wood, num_food, num_metal and whatever else comes with them
int64_t getResInfoByType(int type);                        // ResType; 0 for any other
void setResInfoByType(int type, int64_t num);              // tells nobody
void addResInfoByType(int type, int64_t num);              // may fall below 0, until the server says what there is
int findLackResItemId(std::string_view cost);              // "1|500,2|80": the first of which there is too little, or 0
double getMaxResStore(int type);                           // how much of it the warehouse keeps from robbers

// A field's position is 100 times its type and its number there: 102 is the second one for silver.
Json getResBuildingInfoByPos(int pos);
void setResBuildingInfo(const Json& fields);               // all of them
void setResBuildingInfoByType(int type, const Json& fields);
void setResBuildingInfoByInfo(const Json& field);          // in place of the one at its position

Json getBuildingInfoByPos(int pos);
Json getBuildingInfoByType(int type);
int getBuildingLvByType(int type);                         // 0 without one
bool hasBuilding(int type);                                // above level 0
void setBuildingLvByType(int type, int level);
}  // namespace PropertyInfo
