#include "game/campaign/sweep.h"

#include "game/battle/log.h"
#include "game/config/ids.h"
#include "game/core/marks.h"
#include "game/core/session.h"
#include "game/heroes/line_up.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "game/player/stamina.h"

namespace {

std::string learners() {
  std::vector<int> heroes;
  if (campaign::hasCabinet())
    for (const Json& row : Uinfo::getInfoFromLocal(InfoType::PVE_HERO)) heroes.push_back(Hero{row}.id());
  return LineUp(heroes.empty() ? HeroOperate::ids(Duty::Army) : heroes).text();
}

}  // namespace

void campaign::sweep(const Mission& mission) {
  if (!PlayerInfo::checkTili(session(), mission.sweepStamina())) return;
  const bool plans = mission.kind() == Mission::Plans;
  Request request(plans ? "swapMissionResPiece" : "swapMission", mission.id(), learners(), mission.sweeps(PlayerInfo::getTili()));
  request.store([](const Reply&) { PlayerInfo::refreshTili(session()); }).failed([] { VariantMark::blockAutoShow.forget(); });
  VariantMark::blockAutoShow.set();
  ask(session(), request, [id = mission.id(), plans](const Reply& reply) { showBattle(reply.el(2), {.sweep = id, .plans = plans}); });
}

std::string campaign::sweepTitle(const Mission& mission) {
  constexpr int64_t kAll = 5;
  const int64_t sweeps = mission.sweeps(PlayerInfo::getTili());
  return tr("扫荡{1}次", {sweeps ? sweeps : kAll});
}

void campaign::writeStamina(const Widget& panel) {
  write(panel, runs("当前体力: |X{1}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {PlayerInfo::getTili()}), kCentred);
}

bool campaign::hasCabinet() { return Uinfo::hasBuilding(BuildingType::COUNSELLOR); }
