// Over barracks: their next hiring time is there to be bought.
#include "game/city/BuildingTeam.h"
#include "game/city/ProduceTeam.h"
#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/player/SoldierOperate.h"
#include "game/player/Uinfo.h"
#include "game/ui/GameUI.h"

namespace {

std::optional<Hint> longerHiring(int barracks) {
  const std::string soldiers = buildingTypeToProduceType(barracks);
  const bool isReady = ProduceTeam::isProducing(soldiers) && !ProduceTeam::isProducingExist(soldiers);
  if (SoldierOperate::needCampTsTip(barracks) != SoldierOperate::CampTip::Hint || isReady || !Uinfo::hasBuilding(barracks)) return {};
  if (BuildingTeam::workAt(barracks) != BuildingState::NONE) return {};
  return Hint{tr("募兵加时"), [barracks] { openDialog("SoldierEmploy", Uinfo::getBinfoByPos(barracks), 1); }};
}

const GameUI::Loads hints{GameUI::CITY_STATE, [] {
                            using namespace BuildingType;
                            for (const int barracks : {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY, BARRACKS_MILITIA})
                              hint(session(), barracks, [barracks] { return longerHiring(barracks); });
                          }};

}  // namespace
