#include "game/world/capital.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/attack.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/boss_unrest.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  Json city{};
};
SessionState<State> my;

void take(const Reply& reply) {
  my->city = reply.el(2)["city_info"];
  EventCenter::dispatchEvent(EventName::CPT_WAR_RFSH_D, reply.el(2));
}

const Loads entry{Loads::WORLD, [] {
                    ask(my->session, Capital::question());
                    my->session.on(EventName::CPT_WAR_RFSH, [](const Json&) { ask(my->session, Capital::question()); });
                  }};

}  // namespace

Request Capital::question() {
  constexpr int kAll = 0;
  return Request("getCenterWarInfo", kAll).wait(Wait::Quiet).store(take);
}

Capital::Phase Capital::phase() {
  const int64_t told = my->city["status"].whole();
  return told >= 1 && told <= 3 ? static_cast<Phase>(told) : Phase::Quiet;
}
int64_t Capital::start() { return my->city["start_ts"].whole(); }
int64_t Capital::end() { return my->city["end_ts"].whole(); }
bool Capital::opensSoon() {
  constexpr int64_t kDay = 86400;
  return phase() == Phase::Waiting && end() - getSvcTime() <= kDay;
}
int Capital::holder() { return my->city["state"].as<int>(); }
std::optional<int64_t> Capital::wars() { return my->city["cid"] ? std::optional(my->city["cid"].whole()) : std::nullopt; }

Land Capital::land() {
  constexpr int kLevel = 29;
  if (!my->city) return {};
  constexpr Spot spot = Spot::capital();
  const Json town = ConfigData::getNpcCastle(spot, false);
  Land land{my->city};
  land.row.set("pos_x", spot.x);
  land.row.set("pos_y", spot.y);
  land.row.set("castle_id", spot.castleId());
  land.row.set("land_type", BattleSeasonOperate::isImperialCity() ? LandType::NEW_CAPITAL : LandType::CAPITAL);
  land.row.set("land_lv", kLevel);
  land.row.set("castle_name", stateLook(holder()).name);
  land.row.set("castle_name2", Land{town}.name());
  land.row.set("cqr_uid", holder());
  land.row.set("detail", town);
  return land;
}

void Capital::openDetail(Land land) {
  if (phase() == Phase::War) return openDialog("capital_war_adv");
  land.row.set("detail", ConfigData::getNpcCastle(land.spot(), false));
  openDialog("CheckCstInfo", land.row);
}

bool Capital::opensWindow() {
  return Uinfo::checkBossUnrestInfo() || (BattleSeasonOperate::isImperialCity() && wars() == 0 && phase() == Phase::Quiet);
}

void Capital::sendHeroes() {
  if (const Land capital = land(); capital.row) attack({.kind = AttackKind::CapitalWar, .land = capital.row});
}
