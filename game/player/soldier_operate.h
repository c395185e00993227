#pragma once
#include "engine/json.h"

// The player's soldiers and the barracks that train them. A troop is a SoldierType; barracks go by their BuildingType.
namespace SoldierOperate {
int64_t getSoldierNum(int troop);                          // -1 for a troop of which the server says nothing
void setSoldierNum(int troop, int64_t count);
void setSoldierNumMulty(const Json& counts);               // [{stype, scount}, ...], or {soldier_type, soldier_count} as heroes' replies say

int getMilitiaType();                                      // the troop that the militia camp trains, 0 for none
void setMilitiaType(int troop);
int getSoldierTypeByBuildingType(int barracks);            // 0 for a building that trains none
int64_t getCampMaxSoldier(int barracks);                   // the militia camp and the barracks of its troop count together

// Two things about barracks can be raised for gold: how many they hold, and for how long they hire.
int getCampCaplv(int barracks), getCampTsLv(int barracks);
void upgradeCampCapLv(int barracks), upgradeCampTsLv(int barracks);
void cleanCampCapLv(int barracks);
enum class CampTip { None, Hint, RedPoint };               // over the building, or only inside its screen
CampTip needCampTsTip(int barracks);                       // the next hiring time is there to be bought

bool isEnableForceEmploy(int troop);                       // soldiers for gold, at once
void setForceEmployEnable(int troop, bool enable);
bool isForceEmployOffered(int troop);                      // to him who has none left
int getVipShopId(int troop);                               // the shop's row for them at the player's level, or 0
}  // namespace SoldierOperate
