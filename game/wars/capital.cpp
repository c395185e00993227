#include "game/wars/capital.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/uinfo.h"
#include "game/state/season.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  Json city{};
};
SessionState<State> my;

void fetch() {
  constexpr int kAll = 0;
  ask(my->session, Request("getCenterWarInfo", kAll).wait(Wait::Quiet).tell(Tell::Silent),
      [](const Reply& reply) { my->city = reply.el(2)["city_info"]; });
}

const Loads entry{Loads::WORLD, [] {
                    fetch();
                    my->session.on(EventName::CPT_WAR_RFSH, [](const Json&) { fetch(); });
                  }};

}  // namespace

Capital::Phase Capital::phase() {
  const int64_t told = my->city["status"].whole();
  return told >= 1 && told <= 3 ? static_cast<Phase>(told) : Phase::Quiet;
}
int Capital::holder() { return my->city["state"].as<int>(); }
std::optional<int64_t> Capital::wars() { return my->city["cid"] ? std::optional(my->city["cid"].whole()) : std::nullopt; }

void Capital::openDetail(Land land) {
  if (phase() == Phase::War) return openDialog("capital_war_adv");
  land.row.set("detail", ConfigData::getNpcCastle(land.spot(), false));
  openDialog("CheckCstInfo", land.row);
}

bool Capital::opensWindow() {
  return Uinfo::checkBossUnrestInfo() || (BattleSeasonOperate::isImperialCity() && wars() == 0 && phase() == Phase::Quiet);
}
