/*
 * Stores the player's resources, resource fields and city buildings, and answers questions about
 * amounts, shortages and levels from that store. The getters table ties an info to its request
 * and, where needed, to the function that stores the reply; resources and fields go through the
 * PropertyInfo setters. Some setters dispatch an event and others are quiet, so whoever calls a
 * quiet one has to announce the change.
 */
#include "game/player/property_info.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/building.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/uinfo.h"

namespace {

// Indexed by ResType, so the order must stay silver, wood, food, iron; types start at 1, hence the
// empty first entry.
constexpr const char* kAmounts[] = {"", "num_coin", "num_wood", "num_food", "num_metal"};
bool isResource(int type) { return type >= ResType::COIN && type <= ResType::METAL; }

using InfoType::BUILDING, InfoType::RESOURCE, InfoType::RESOURCE_BUILDING;

Request askFields(const Json& of) {                        // one position, some types, or all
  if (!of) return Request("getAllResBuildingInfo").wait(Wait::Quiet).tell(Tell::Toast);
  // A text is a list of types, any other value a single position. setFields tells them apart in
  // the same way, so the two must change together.
  return Request(of.kind() == Json::Kind::Text ? "getResBuildingInfo" : "getOneResBuildingInfo", of).wait(Wait::Quiet).tell(Tell::Toast);
}
void setFields(const Reply& reply, const Json& of) {
  // For "1,3" the same list is handed over twice, and setResBuildingInfoByType takes just the
  // fields of the type it is given.
  if (of.kind() == Json::Kind::Text)
    for (const int64_t type : numbers(of.text())) PropertyInfo::setResBuildingInfoByType(asInt(type), reply.el(2));
  else if (of)
    PropertyInfo::setResBuildingInfoByInfo(reply.el(2));
  else
    PropertyInfo::setResBuildingInfo(reply.el(2));
}

void setBuildingTeam(const Reply& reply, const Json&) {
  // The assignment is done before the event goes out, so listeners already find the new team in
  // the store.
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_FETCHED, changing(InfoType::BUILDING_TEAM) = reply.el(2));
}
void setProduceTeam(const Reply& reply, const Json&) {
  EventCenter::dispatchEvent(EventName::PRODUCE_FETCHED, changing(InfoType::PRODUCE_TEAM) = reply.el(2));
}

const Getters entry{
    {.type = RESOURCE,
     .question = [](const Json&) { return Request("getUserResource", Uinfo::getCastleId()).quiet(); },
     .store = [](const Reply& reply, const Json&) { PropertyInfo::setResInfo(reply.el(2)); }},
    {.type = RESOURCE_BUILDING, .question = askFields, .store = setFields},
    {.type = BUILDING, .question = asks("getBuildingInfo"), .after = {EventName::BUILDING_FINISH}},
    {.type = InfoType::BUILDING_LV_UP, .question = [](const Json&) { return Request("getAllCanLvUpBuildings").wait(Wait::Quiet).tell(Tell::Toast); }},
    {.type = InfoType::BUILDING_TEAM, .question = asks("getBuildingTeamInfo"), .store = setBuildingTeam},
    {.type = InfoType::PRODUCE_TEAM, .question = asks("getRunningBuilding"), .store = setProduceTeam}};

// "120,-500,0,3": silver, wood, food, iron.
void addResources(const Json& detail) {
  int type = ResType::COIN;
  // The place in the row names the resource. Amounts after the fourth are dropped, and a fraction
  // is rounded: 2.6 adds 3.
  for (const std::string& change : fields(detail.text(), ','))
    if (type <= ResType::METAL) PropertyInfo::addResInfoByType(type++, Json(std::round(Json(change).real())).whole());
}
void setResources(const Json& detail) {
  int type = ResType::COIN;
  // Sets quietly and announces once at the end, whereas addResources has addResInfoByType announce
  // every single change.
  for (const int64_t amount : numbers(detail.text())) PropertyInfo::setResInfoByType(type++, amount);
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}
const Loads listening{Loads::START, [] {
                        session().on(EventName::RESOURCE_UPDATE, addResources);
                        session().on(EventName::RESOURCE_UPDATE_ABS, setResources);
                      }};

}  // namespace

void PropertyInfo::setResInfo(Json resInfo) {
  changing(RESOURCE) = std::move(resInfo);
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}

// The check also guards the index into kAmounts.
int64_t PropertyInfo::getResInfoByType(int type) { return isResource(type) ? kept(RESOURCE)[kAmounts[type]].whole() : 0; }

void PropertyInfo::setResInfoByType(int type, int64_t num) {
  if (isResource(type)) changing(RESOURCE).set(kAmounts[type], num);
}

void PropertyInfo::addResInfoByType(int type, int64_t num) {
  setResInfoByType(type, plus(getResInfoByType(type), num));
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}

int PropertyInfo::findLackResItemId(std::string_view cost) {
  for (const std::string& each : ::fields(cost, ',')) {
    // Take "1|500,2|80" with 600 silver and 50 wood: 600 is enough, 50 is below 80, so 2 is
    // returned. Owning exactly the cost suffices, and types that are no resource are skipped.
    const auto [item, count] = numbers<2>(each, '|');
    const int type = asInt(item);
    if (isResource(type) && getResInfoByType(type) < count) return type;
  }
  return 0;
}

double PropertyInfo::getMaxResStore(int type) {
  constexpr int kMoreRoom = 31;                            // the technology
  constexpr const char* kStores[] = {"", "store_coin", "store_wood", "store_food", "store_metal"};
  if (!isResource(type)) return 0;
  // tvalue counts in ten-thousandths: 2500 becomes 0.25, and a store of 8000 then keeps 10000.
  const double more = ConfigData::find("tech", Uinfo::getMaxTidByTtype(kMoreRoom))["tvalue"].real() / 10000;
  return ConfigData::row("lv_store", getBuildingLvByType(BuildingType::WAREHOUSE))[kStores[type]].real() * (1 + more);
}

Json PropertyInfo::getResBuildingInfoByPos(int pos) { return rows::find(kept(RESOURCE_BUILDING), Building::kPos, pos); }
void PropertyInfo::setResBuildingInfo(const Json& all) { changing(RESOURCE_BUILDING) = all; }

void PropertyInfo::setResBuildingInfoByType(int type, const Json& ofType) {
  Json all = Json::array();
  // Old fields are dropped by position, as 102 / 100 = 1, and new ones taken by their own type. An
  // empty ofType thus clears the type.
  for (const Json& field : kept(RESOURCE_BUILDING))
    if (Building{field}.pos() / 100 != type) all.add(field);
  for (const Json& field : ofType)
    if (Building{field}.type() == type) all.add(field);
  changing(RESOURCE_BUILDING) = all;
}

void PropertyInfo::setResBuildingInfoByInfo(const Json& field) {
  // A field whose position is not in the store yet is ignored, not added.
  if (getResBuildingInfoByPos(Building{field}.pos())) rows::put(changing(RESOURCE_BUILDING), Building::kPos, field);
}

Json PropertyInfo::getBuildingInfoByPos(int pos) { return rows::find(kept(BUILDING), Building::kPos, pos); }
Json PropertyInfo::getBuildingInfoByType(int type) { return rows::find(kept(BUILDING), Building::kType, type); }
int PropertyInfo::getBuildingLvByType(int type) { return Building{getBuildingInfoByType(type)}.level(); }
bool PropertyInfo::hasBuilding(int type) { return Building{getBuildingInfoByPos(type)}.level() > 0; }

// Changes the level in the kept row and puts it back under its type. A building that is not there
// is not created, and no event is sent.
void PropertyInfo::setBuildingLvByType(int type, int level) {
  Json building = getBuildingInfoByType(type);
  if (!building) return;
  building.set(Building::kLevel, level);
  rows::put(changing(BUILDING), Building::kType, building);
}
