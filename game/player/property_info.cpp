#include "game/player/property_info.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/player/uinfo.h"

namespace {

constexpr const char* kAmounts[] = {"", "num_coin", "num_wood", "num_food", "num_metal"};
bool isResource(int type) { return type >= ResType::COIN && type <= ResType::METAL; }

Json& resources() { return Uinfo::kept(InfoType::RESOURCE); }
Json& fields() { return Uinfo::kept(InfoType::RESOURCE_BUILDING); }
Json& buildings() { return Uinfo::kept(InfoType::BUILDING); }

Json harvested(Json field) {
  field.set("get", 0);
  field.set("r_story", 0);
  return field;
}

}  // namespace

void PropertyInfo::setResInfo(Json resInfo) {
  resources() = std::move(resInfo);
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}

int64_t PropertyInfo::getResInfoByType(int type) { return isResource(type) ? resources()[kAmounts[type]].whole() : 0; }

void PropertyInfo::setResInfoByType(int type, int64_t num) {
  if (isResource(type)) resources().set(kAmounts[type], num);
}

void PropertyInfo::addResInfoByType(int type, int64_t num) {
  setResInfoByType(type, plus(getResInfoByType(type), num));
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}

int PropertyInfo::findLackResItemId(std::string_view cost) {
  for (const std::string& each : ::fields(cost, ',')) {
    const std::vector<int64_t> pair = numbers(each + "|", '|');
    const int type = Json(pair[0]).as<int>();
    if (isResource(type) && getResInfoByType(type) < pair[1]) return type;
  }
  return 0;
}

double PropertyInfo::getMaxResStore(int type) {
  constexpr int kMoreRoom = 31;                            // the technology
  constexpr const char* kStores[] = {"", "store_coin", "store_wood", "store_food", "store_metal"};
  if (!isResource(type)) return 0;
  const double more = ConfigData::find("tech", Uinfo::getMaxTidByTtype(kMoreRoom))["tvalue"].real() / 10000;
  return ConfigData::row("lv_store", getBuildingLvByType(BuildingType::WAREHOUSE))[kStores[type]].real() * (1 + more);
}

Json PropertyInfo::getResBuildingInfo(int type) {
  Json all = Json::array();
  for (const Json& field : fields())
    if (field["building_pos"].whole() / 100 == type) all.add(field);
  return all;
}

Json PropertyInfo::getResBuildingInfoByPos(int pos) { return rows::find(fields(), "building_pos", pos); }
void PropertyInfo::setResBuildingInfo(const Json& all) { fields() = all; }

void PropertyInfo::setResBuildingInfoByType(int type, const Json& ofType) {
  Json all = Json::array();
  for (const Json& field : fields())
    if (field["building_pos"].whole() / 100 != type) all.add(field);
  for (const Json& field : ofType)
    if (field["building_type"].whole() == type) all.add(field);
  fields() = all;
}

void PropertyInfo::setResBuildingInfoByInfo(const Json& field) {
  if (getResBuildingInfoByPos(field["building_pos"].as<int>())) rows::put(fields(), "building_pos", field);
}

void PropertyInfo::gainOneResBuilding(int pos) {
  if (const Json field = getResBuildingInfoByPos(pos)) rows::put(fields(), "building_pos", harvested(field));
}

void PropertyInfo::gainAllResBuilding() {
  Json all = Json::array();
  for (const Json& field : fields()) all.add(harvested(field));
  fields() = all;
}

Json PropertyInfo::getBuildingInfoByPos(int pos) { return rows::find(buildings(), "building_pos", pos); }
Json PropertyInfo::getBuildingInfoByType(int type) { return rows::find(buildings(), "building_type", type); }
int PropertyInfo::getBuildingLvByType(int type) { return getBuildingInfoByType(type)["building_level"].as<int>(); }
bool PropertyInfo::hasBuilding(int type) { return getBuildingInfoByPos(type)["building_level"].whole() > 0; }

void PropertyInfo::setBuildingLvByType(int type, int level) {
  Json building = getBuildingInfoByType(type);
  if (!building) return;
  building.set("building_level", level);
  rows::put(buildings(), "building_type", building);
}

void PropertyInfo::deleteBuildingByPos(int pos) { rows::remove(buildings(), "building_pos", pos); }
