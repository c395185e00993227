#include "game/player/soldier_operate.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/pushes.h"
#include "game/player/building.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/vip.h"

namespace {

// What the server said about soldiers: their counts, what was raised, the militia's troop, of which he may buy some.
constexpr int kCounts = 2, kRaised = 3, kMilitia = 4, kOffered = 5;
Json part(int element) { return kept(InfoType::SOLDIERS).el(element); }
void setPart(int element, const Json& value) { changing(InfoType::SOLDIERS).set(std::to_string(element), value); }

constexpr int kBarracks = 20;                              // their numbers are those of the troops and so much more
int typeOf(int troop) { return troop > kBarracks ? troop : troop + kBarracks; }              // as the server counts them

struct Camp {
  int barracks;
  const char *capacity, *time;
};
constexpr Camp kCamps[] = {{BuildingType::BARRACKS_FOOT, "footSoldier", "footSoldierBuyTs"},
                           {BuildingType::BARRACKS_ARCHER, "arrowSoldier", "arrowSoldierBuyTs"},
                           {BuildingType::BARRACKS_CAVALRY, "horseSoldier", "horseSoldierBuyTs"},
                           {BuildingType::BARRACKS_MILITIA, "normalSoldier", "normalSoldierBuyTs"}};
const char* nameOf(int barracks, const char* Camp::* what) {
  const auto camp = std::ranges::find(kCamps, barracks, &Camp::barracks);
  return camp == std::end(kCamps) ? "" : (*camp).*what;
}

Json raised(std::string_view name) {
  for (const Json& each : part(kRaised))
    if (each["f_type"].text() == name) return each;
  return {};
}
int levelOf(std::string_view name, const char* levels) {   // never above the highest
  return static_cast<int>(std::clamp<int64_t>(raised(name)["f_lv"].whole(), 0, static_cast<int64_t>(ConfigData::rows(levels).size())));
}
void setLevel(std::string_view name, int level) {
  if (name.empty()) return;
  Json all = Json::array();
  for (const Json& each : part(kRaised))
    if (each["f_type"].text() != name) all.add(each);
  all.add(Json::map({{"f_type", name}, {"f_lv", level}}));
  setPart(kRaised, all);
}

int64_t capacityOf(int barracks) {
  const int level = Uinfo::getBuildingLvByType(barracks);
  if (level == 0) return 0;
  int64_t sum = ConfigData::row("lv_barr", level)["barr_max"].whole();
  for (int bought = 1; bought <= SoldierOperate::getCampCaplv(barracks); ++bought)
    sum += ConfigData::row("lv_gold_barr", bought)["g_add_max"].whole();
  return barracks == BuildingType::BARRACKS_MILITIA ? 2 * sum : sum;
}

constexpr int kVipFuncs[] = {0, VIPFUNC::FOOT, VIPFUNC::ARCHER, VIPFUNC::CAVALRY};
int vipFuncOf(int troop) { return troop >= SoldierType::FOOT && troop <= SoldierType::RIDER ? kVipFuncs[troop] : 0; }

void setSoldiers(const Reply& reply, const Json&) {
  changing(InfoType::SOLDIERS) = reply;                    // as it is
  refetch(session(), {InfoType::PVE_HERO});
  EventCenter::dispatchEvent(EventName::UPDATE_SOLDIER_NUM);
}
const Getters entry{{.type = InfoType::SOLDIERS,
                     .question = asks("getAllSoldiers"),
                     .store = setSoldiers,
                     .after = {EventName::HERO_BACK, EventName::CPT_WAR_UPD_LOCAL_HERO, EventName::REFRESH_SOLDIERS, EventName::SOLDIER_UPDATE}}};

const Loads listening{Loads::START, [] {
                        session().on(EventName::PRODUCE_FINAL_END, [](const Json& production) {
                          if (production["type"].text().starts_with("camp_")) refetch(session(), {InfoType::SOLDIERS});   // of any barracks
                        });
                      }};

}  // namespace

int64_t SoldierOperate::getSoldierNum(int troop) {
  const Json held = rows::find(part(kCounts), "stype", typeOf(troop));
  return held ? held["scount"].whole() : -1;
}

void SoldierOperate::setSoldierNum(int troop, int64_t count) {
  setSoldierNumMulty(Json::array({Json::map({{"stype", typeOf(troop)}, {"scount", count}})}));
}

void SoldierOperate::setSoldierNumMulty(const Json& counts) {
  Json all = Json::array();
  for (Json held : part(kCounts)) {
    const int64_t type = held["stype"].whole();
    if (const Json now = rows::find(counts, "stype", type)) held.set("scount", now["scount"].whole());
    if (const Json now = rows::find(counts, "soldier_type", type - kBarracks)) held.set("scount", now["soldier_count"].whole());
    all.add(held);
  }
  setPart(kCounts, all);
  EventCenter::dispatchEvent(EventName::UPDATE_SOLDIER_NUM);
}

int SoldierOperate::getMilitiaType() { return part(kMilitia).as<int>(); }
void SoldierOperate::setMilitiaType(int troop) { setPart(kMilitia, troop); }

int SoldierOperate::getSoldierTypeByBuildingType(int barracks) {
  if (barracks == BuildingType::BARRACKS_MILITIA) return getMilitiaType();
  return barracks >= BuildingType::BARRACKS_FOOT && barracks <= BuildingType::BARRACKS_CAVALRY ? barracks - kBarracks : 0;
}

int64_t SoldierOperate::getCampMaxSoldier(int barracks) {
  const int troop = getSoldierTypeByBuildingType(barracks);
  return troop && troop == getMilitiaType() ? capacityOf(barracksOf(troop)) + capacityOf(BuildingType::BARRACKS_MILITIA) : capacityOf(barracks);
}

int SoldierOperate::getCampCaplv(int barracks) { return levelOf(nameOf(barracks, &Camp::capacity), "lv_gold_barr"); }
int SoldierOperate::getCampTsLv(int barracks) { return levelOf(nameOf(barracks, &Camp::time), "lv_barr_upgrade"); }
void SoldierOperate::upgradeCampCapLv(int barracks) { setLevel(nameOf(barracks, &Camp::capacity), getCampCaplv(barracks) + 1); }
void SoldierOperate::upgradeCampTsLv(int barracks) { setLevel(nameOf(barracks, &Camp::time), getCampTsLv(barracks) + 1); }
void SoldierOperate::cleanCampCapLv(int barracks) { setLevel(nameOf(barracks, &Camp::capacity), 0); }

SoldierOperate::CampTip SoldierOperate::needCampTsTip(int barracks) {
  constexpr int kHintLevel = 35;
  const Json next = ConfigData::find("lv_barr_upgrade", getCampTsLv(barracks) + 1);
  const int from = next["tip_ulv"].as<int>();
  if (!next || from > Uinfo::getPlayerLv()) return CampTip::None;
  return from == kHintLevel ? CampTip::Hint : CampTip::RedPoint;
}

bool SoldierOperate::isEnableForceEmploy(int troop) { return UinfoInterface::isVipFuncOpen(vipFuncOf(troop)); }
void SoldierOperate::setForceEmployEnable(int troop, bool enable) {
  if (const int func = vipFuncOf(troop)) UinfoInterface::setVipFuncOpen(func, enable);
}
bool SoldierOperate::isForceEmployOffered(int troop) { return part(kOffered).el(troop).whole() == 1; }

int SoldierOperate::getVipShopId(int troop) {
  constexpr int kFirstItem = 300, kLevels = 1;
  for (const Json& row : ConfigData::rows("vip_shop")) {
    if (Item::of(row).id != kFirstItem + troop) continue;
    for (const std::string& group : fields(row["condition"].text(), ',')) {
      const std::vector<int64_t> range = numbers(group, '|');
      if (range.size() >= 3 && range[0] == kLevels && range[1] <= Uinfo::getPlayerLv() && Uinfo::getPlayerLv() <= range[2])
        return row["id"].as<int>();
    }
  }
  return 0;
}
