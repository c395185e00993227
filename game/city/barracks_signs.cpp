// Over barracks: a light while they hire faster, and a hint when they could hire for longer at a time.
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/plot_parts.h"
#include "game/city/produce_team.h"
#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/player/building.h"
#include "game/player/records.h"
#include "game/player/soldier_operate.h"
#include "game/shell/game_ui.h"

namespace {

constexpr int kBarracks[] = {BuildingType::BARRACKS_FOOT, BuildingType::BARRACKS_ARCHER, BuildingType::BARRACKS_CAVALRY,
                             BuildingType::BARRACKS_MILITIA};

bool isOpen(int barracks) { return Uinfo::hasBuilding(barracks) && BuildingTeam::workAt(barracks) == BuildingState::NONE; }

void showFasterHiring() {
  const Json buffs = Uinfo::getInfoFromLocal(InfoType::BUFF_SOLDIER_MILITARY);
  const bool lasts = std::ranges::any_of(buffs, [](const Json& buff) { return buff["ts"].whole() > getSvcTime(); });
  for (const int barracks : kBarracks)
    if (const Widget item = BuildingManager::itemAt(barracks)) keepPlaying(item["buff"], "city_buff", lasts && isOpen(barracks));
}

std::optional<Hint> longerHiring(int barracks) {
  const std::string soldiers = buildingTypeToProduceType(barracks);
  const bool isReady = ProduceTeam::isProducing(soldiers) && !ProduceTeam::isProducingExist(soldiers);
  if (SoldierOperate::needCampTsTip(barracks) != SoldierOperate::CampTip::Hint || isReady || !isOpen(barracks)) return {};
  return Hint{tr("募兵加时"), [barracks] { openDialog("SoldierEmploy", Uinfo::getBinfoByPos(barracks), 1); }};
}

const Loads signs{Loads::CITY_STATE, [] {
                    session().every(1, showFasterHiring);
                    for (const int barracks : kBarracks) hint(session(), barracks, [barracks] { return longerHiring(barracks); });
                  }};

}  // namespace
