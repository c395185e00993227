/*
 * Keeps the player's buildings and resource fields in two separate lists, and the work under way
 * in others. Getters fetch them, fields in three ways: all, by types, or one position. Between
 * fetches, functions such as gainOneResBuilding() change the kept rows themselves, so that screens
 * needn't wait for the next reply.
 */
#include "game/player/building.h"

#include "game/core/rows.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"

namespace {

using InfoType::BUILDING, InfoType::RESOURCE_BUILDING;

Json harvested(Json field) {
  for (const char* amount : {"get", "r_story"}) field.set(amount, 0);
  return field;
}

// setFields() tells the same three cases apart by the same value, so a new kind of question needs
// a branch in both.
Request askFields(const Json& of) {                        // one position, some types, or all
  if (!of) return Request("getAllResBuildingInfo").wait(Wait::Quiet).tell(Tell::Toast);
  return Request(of.kind() == Json::Kind::Text ? "getResBuildingInfo" : "getOneResBuildingInfo", of).wait(Wait::Quiet).tell(Tell::Toast);
}
void setFields(const Reply& reply, const Json& of) {
  if (of.kind() == Json::Kind::Text)
    for (const int64_t type : numbers(of.text())) PropertyInfo::setResBuildingInfoByType(asInt(type), reply.el(2));
  else if (of)
    PropertyInfo::setResBuildingInfoByInfo(reply.el(2));
  else
    PropertyInfo::setResBuildingInfo(reply.el(2));
}

void setBuildingTeam(const Reply& reply, const Json&) {
  // The list is stored while the argument is worked out, before the event is sent, so listeners
  // get the new rows and also find them kept.
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_FETCHED, changing(InfoType::BUILDING_TEAM) = reply.el(2));
}
void setProduceTeam(const Reply& reply, const Json&) {
  EventCenter::dispatchEvent(EventName::PRODUCE_FETCHED, changing(InfoType::PRODUCE_TEAM) = reply.el(2));
}

const Getters entry{
    {.type = RESOURCE_BUILDING, .question = askFields, .store = setFields},
    {.type = BUILDING, .question = asks("getBuildingInfo"), .after = {EventName::BUILDING_FINISH}},
    {.type = InfoType::BUILDING_LV_UP, .question = [](const Json&) { return Request("getAllCanLvUpBuildings").wait(Wait::Quiet).tell(Tell::Toast); }},
    {.type = InfoType::BUILDING_TEAM, .question = asks("getBuildingTeamInfo"), .store = setBuildingTeam},
    {.type = InfoType::PRODUCE_TEAM, .question = asks("getRunningBuilding"), .store = setProduceTeam}};

}  // namespace

Json PropertyInfo::getResBuildingInfoByPos(int pos) { return rows::find(kept(RESOURCE_BUILDING), Building::kPos, pos); }
void PropertyInfo::setResBuildingInfo(const Json& all) { changing(RESOURCE_BUILDING) = all; }

// Drops the old fields of the type, then adds the new. For type 1 the positions 101 and 102 go
// while 201 stays, and fields of other types in the new list are ignored. A field that the reply
// lacks is gone afterwards.
void PropertyInfo::setResBuildingInfoByType(int type, const Json& ofType) {
  Json all = Json::array();
  for (const Json& field : kept(RESOURCE_BUILDING))
    if (Building{field}.pos() / 100 != type) all.add(field);
  for (const Json& field : ofType)
    if (Building{field}.type() == type) all.add(field);
  changing(RESOURCE_BUILDING) = all;
}

// Replaces only: a field at a position that isn't kept yet is not added.
void PropertyInfo::setResBuildingInfoByInfo(const Json& field) {
  if (getResBuildingInfoByPos(Building{field}.pos())) rows::put(changing(RESOURCE_BUILDING), Building::kPos, field);
}

void PropertyInfo::gainOneResBuilding(int pos) {
  if (const Json field = getResBuildingInfoByPos(pos)) setResBuildingInfoByInfo(harvested(field));
}
// Writes the list once, after all fields have been emptied, rather than once for each field.
void PropertyInfo::gainAllResBuilding() {
  Json all = Json::array();
  for (const Json& field : kept(RESOURCE_BUILDING)) all.add(harvested(field));
  setResBuildingInfo(all);
}

Json PropertyInfo::getBuildingInfoByPos(int pos) { return rows::find(kept(BUILDING), Building::kPos, pos); }
Json PropertyInfo::getBuildingInfoByType(int type) { return rows::find(kept(BUILDING), Building::kType, type); }
int PropertyInfo::getBuildingLvByType(int type) { return Building{getBuildingInfoByType(type)}.level(); }
bool PropertyInfo::hasBuilding(int type) { return Building{getBuildingInfoByPos(type)}.level() > 0; }

void PropertyInfo::setBuildingLvByType(int type, int level) {
  Json building = getBuildingInfoByType(type);
  // A building that the player lacks isn't created by giving it a level.
  if (!building) return;
  building.set(Building::kLevel, level);
  rows::put(changing(BUILDING), Building::kType, building);
}

void PropertyInfo::deleteBuildingByPos(int pos) { rows::remove(changing(BUILDING), Building::kPos, pos); }

Json Uinfo::getBinfoByPos(int pos) {
  // Fields have positions from 100 on, so 12 is looked for among the buildings at once, and 102
  // among the fields first. If no field is there, the buildings are still tried.
  const Json field = pos >= 100 ? PropertyInfo::getResBuildingInfoByPos(pos) : Json();
  return field ? field : PropertyInfo::getBuildingInfoByPos(pos);
}
