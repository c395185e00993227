#pragma once
#include <string_view>

#include "engine/json.h"

// Silver, wood, food and iron. Changes between two replies are our own.
namespace PropertyInfo {
void setResInfo(Json resInfo);                             // num_coin, num_wood, num_food, num_metal and whatever else comes with them
int64_t getResInfoByType(int type);                        // ResType; 0 for any other
void setResInfoByType(int type, int64_t num);              // tells nobody
void addResInfoByType(int type, int64_t num);              // may fall below 0, until the server says what there is
int findLackResItemId(std::string_view cost);              // "1|500,2|80": the first of which there is too little, or 0
double getMaxResStore(int type);                           // how much of it the warehouse keeps from robbers
}  // namespace PropertyInfo
