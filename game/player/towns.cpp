#include "game/player/towns.h"

#include <map>

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/player_ids.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/state/state_info.h"

namespace {

struct State {
  Scope& session;
  std::map<int64_t, Json> towns{};
  int64_t near = 0;                                        // the famous one near the player's castle
  bool isFetched = false;
};
SessionState<State> my;

void keep(int64_t town, const Json& record) {
  Json& known = my->towns[town];
  if (known == record) return;
  known = record;
  EventCenter::dispatchEvent(EventName::TOWN_CHANGED, town);
}

void fetch(int64_t town) { ask(my->session, Towns::question(town).quiet()); }

// "1250230,6,2": which famous city, its level, that of the capital in it.
void hasGrown(const Json& detail) {
  const auto [city, level, capital] = numbers<3>(detail.text());
  if (my->towns.contains(city)) fetch(city);
  const bool isCapital = city == StateInfo::getStateCastleId().whole();    // it may have fallen
  if (isCapital || level == 1 || level == 6 || capital == 1) refetch(my->session, {InfoType::STATE});
}
const Loads listening{Loads::START, [] {
                        my->session.on(EventName::CPT_CITY_LV_CHANGE, hasGrown);
                        my->session.on(EventName::FLY_AWAY, [](const Json&) {
                          refetch(my->session, {InfoType::PLAYER}, [](bool) { Uinfo::updatePlayerCpt(Uinfo::getCastleId()); });
                          EventCenter::dispatchEvent(EventName::WORLD_TIP_POS_UPDATE);
                        });
                      }};

}  // namespace

Json Towns::at(const Json& castleId) {
  const auto known = my->towns.find(castleId.whole());
  return known == my->towns.end() ? Json() : known->second;
}

Request Towns::question(const Json& castleId) {
  Request request("getCastleInfo", castleId);
  return request.store([town = castleId.whole()](const Reply& reply) { keep(town, reply.el(2)); });
}

void Towns::change(const Json& castleId, const Json& fields) {
  Json record = at(castleId);
  for (const std::string& field : fields.fields()) record.set(field, fields[field]);
  keep(castleId.whole(), record);
}

Json Uinfo::getMyPlayerCptBelong() {
  const Json city = Towns::at(my->near);
  return city["new_inner_castle"]["state_owner"].whole() == getUState() ? city : Json();
}

void Uinfo::updatePlayerCpt(const Json& castleId) {
  if (!castleId) return;
  const Spot site = Spot::of(castleId).famousNear();
  my->near = site.x ? site.castleId() : 0;
  if (my->near) fetch(my->near);
}

void Uinfo::checkRefreshCpt() {
  if (my->isFetched || !BattleSeasonOperate::isImperialCity() || !Spot::of(getCastleId()).isCentral()) return;
  my->isFetched = true;
  updatePlayerCpt(getCastleId());
}

double Uinfo::hasSpecialBuilding(int building, int landType) {
  using namespace CPT_BUILDING_TYPE;
  constexpr int kStateCity = 5;                            // element of what the server says about a state
  const bool isTimed = building == NINE_DRAGON_ROOM || building == FETE_GOD_ROOM;
  const Json city = isTimed ? kept(InfoType::STATE).el(kStateCity) : getMyPlayerCptBelong();
  double result = 0;
  for (const Json& group : city["new_inner_castle_extra_building"]) {
    for (const Json& house : group) {
      if (house["building_type"].whole() != building) continue;
      const double value = ConfigData::find("new_inner_castle_extra_building", building, house["building_lv"].whole())["value"].real();
      const auto until = numbers<3>(house["value"].text());
      if (!isTimed)
        result += value;
      else if (getSvcTime() < until[0] && (building == NINE_DRAGON_ROOM || (landType && landType == until[2] + 300)))
        result = value;
    }
  }
  return result;
}
