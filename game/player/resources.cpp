/*
 * Keeps the amounts of the four resources current and answers questions about them. A full reply
 * replaces the record, one push adds changes to it and another sets amounts; all of them end in
 * the same kept record. RESOURCE_INFO_UPDATED tells the screens afterwards, except after a bare
 * setResInfoByType, whose caller has to dispatch it.
 */
#include "game/player/resources.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/tech.h"

namespace {

// The index is the ResType, so the empty first entry keeps each name at its number. Check with
// isResource before using it.
constexpr const char* kAmounts[] = {"", "num_coin", "num_wood", "num_food", "num_metal"};
bool isResource(int type) { return type >= ResType::COIN && type <= ResType::METAL; }

using InfoType::RESOURCE;

const Getters entry{{.type = RESOURCE,
                     .question = [](const Json&) { return Request("getUserResource", Uinfo::getCastleId()).quiet(); },
                     .store = [](const Reply& reply, const Json&) { PropertyInfo::setResInfo(reply.el(2)); }}};

// "120,-500,0,3": silver, wood, food, iron.
void addResources(const Json& detail) {
  int type = ResType::COIN;
  // The position in the text gives the type, and fields after the fourth are ignored. A fraction
  // is rounded, so "12.6" adds 13. Each change dispatches its own event.
  for (const std::string& change : fields(detail.text(), ','))
    if (type <= ResType::METAL) PropertyInfo::addResInfoByType(type++, Json(std::round(Json(change).real())).whole());
}
void setResources(const Json& detail) {
  int type = ResType::COIN;
  // Further numbers do no harm, as setResInfoByType ignores types beyond the four. The event comes
  // once, when all amounts are in, so that no listener sees half of them.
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

int64_t PropertyInfo::getResInfoByType(int type) { return isResource(type) ? kept(RESOURCE)[kAmounts[type]].whole() : 0; }

void PropertyInfo::setResInfoByType(int type, int64_t num) {
  if (isResource(type)) changing(RESOURCE).set(kAmounts[type], num);
}

void PropertyInfo::addResInfoByType(int type, int64_t num) {
  // The sum is written without a lower limit. For a type outside the four nothing is written,
  // though the event still goes out.
  setResInfoByType(type, plus(getResInfoByType(type), num));
  EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
}

int PropertyInfo::findLackResItemId(std::string_view cost) {
  for (const std::string& each : ::fields(cost, ',')) {
    const auto [item, count] = numbers<2>(each, '|');
    const int type = asInt(item);
    // With 600 silver and 50 wood, "1|500,2|80" passes the silver and returns 2. Items that are
    // not resources are skipped, so 0 doesn't say that those suffice.
    if (isResource(type) && getResInfoByType(type) < count) return type;
  }
  return 0;
}

double PropertyInfo::getMaxResStore(int type) {
  constexpr int kMoreRoom = 31;                            // the technology
  constexpr const char* kStores[] = {"", "store_coin", "store_wood", "store_food", "store_metal"};
  if (!isResource(type)) return 0;
  // The technology's value counts in ten-thousandths: 2500 gives 0.25, and a store of 1000 becomes
  // 1250.
  const double more = static_cast<double>(Tech::of(Uinfo::getMaxTidByTtype(kMoreRoom)).value()) / 10000;
  return ConfigData::row("lv_store", getBuildingLvByType(BuildingType::WAREHOUSE))[kStores[type]].real() * (1 + more);
}
