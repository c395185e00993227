#include "game/city/building_manager.h"

#include <array>
#include <map>
#include <set>

#include "engine/log.h"
#include "game/city/building_team.h"
#include "game/city/new_building.h"
#include "game/city/plot.h"
#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/core/marks.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/player/building.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/ui/sound.h"

namespace {

using namespace EventName;

struct State {
  Scope& session;
  std::array<TownArea*, 2> areas{};
  std::vector<int> marked{};                               // as ready for their next level
  std::set<int> hidden{};                                  // until a task opens them
  std::vector<Json> afterBattle{};                         // new buildings that are still to be shown
};
SessionState<State> my;

TownArea* areaOf(int64_t pos) { return my->areas.at(BuildingManager::isResourceFiled(pos) ? 1 : 0); }
Plot* plotAt(int64_t pos) {
  TownArea* const area = areaOf(pos);
  return area ? area->at(pos) : nullptr;
}

Plot* plotOf(Event event, const Json& row) {
  Plot* const plot = plotAt(Building{row}.pos());
  if (!plot) Errors::handle(event.name, "未找到对应建筑，buildingInfo: " + row.write(), Errors::Harm::Slight);
  return plot;
}

void canUp(int pos, bool can) {
  if (Plot* const plot = plotAt(pos)) plot->canUp(can);
}
void show(int pos, bool shown) {
  if (Plot* const plot = plotAt(pos); plot && pos != BuildingType::WALL) plot->show(shown);
}

void mark(const Json& ready) {
  for (const int pos : std::exchange(my->marked, {})) canUp(pos, false);
  for (const Json& pos : ready) my->marked.push_back(pos.as<int>());
  for (const int pos : my->marked) canUp(pos, true);
}

void refetchPlots() {                                      // a higher level may have opened others
  for (TownArea* const area : my->areas)
    if (area) area->refetchPlots({});
}

void hearQueues() {
  for (const auto& [work, start, tick, finish] : BuildingTeam::kWorks) {
    my->session.on(start, [work, start](const Json& row) {
      if (Plot* const plot = plotOf(start, row)) plot->start(work, row);
    });
    my->session.on(tick, [work](const Json& time) {
      if (Plot* const plot = plotAt(Product{time}.building())) plot->tick(work, Product{time}.left());
    });
    my->session.on(finish, [work, finish](const Json& row) {
      SoundPlayer::play(SoundType::BUILDING_FINISH);
      Plot* const plot = plotOf(finish, row);
      if (!plot) return;
      const int pos = Building{row}.pos();
      plot->finish(row);
      areaOf(pos)->finished(pos, work);
      if (pos == BuildingType::PALACE) refetchPlots();
    });
  }
  my->session.on(BUILDING_FINISH, [](const Json&) {
    refetch(my->session, {InfoType::PLAYER});
    EventCenter::dispatchEvent(BUILDING_INFO_UPDATED);
  });
}

void present(const Json& row) { showNewBuilding(Building{row}.pos(), Building{row}.type()); }

void opened(const std::vector<Json>& added) {              // by progress in the campaign
  const bool fights = GameUI::getCurUIName() == "Battle" || VariantMark::blockAutoShow.flag();
  for (const Json& row : added)
    if (fights)
      my->afterBattle.push_back(row);
    else
      present(row);
  if (fights) VariantMark::M_PVE_UNLOCK_BUILDING.set();
}

void hearOfNewBuildings() {
  my->session.on(PUSH_BUILDING_OPEN_TASK, [](const Json& push) {
    const Json rows = decoded(push);
    if (!rows) return;
    my->hidden.clear();
    for (const Json& row : rows) my->hidden.insert(Building{row}.pos());
  });
  my->session.on(PUSH_BUILDING_OPEN_PVE, [](const Json& push) {
    std::map<TownArea*, std::vector<Json>> added;
    for (const Json& row : decoded(push)) added[areaOf(Building{row}.pos())].push_back(row);
    for (const auto& [area, rows] : added)
      if (area) area->refetchPlots([rows] { opened(rows); });
  });
  my->session.on(BATTLE_CLOSE, [](const Json&) {
    VariantMark::blockAutoShow.forget();
    VariantMark::M_PVE_UNLOCK_BUILDING.forget();
    const std::vector<Json> added = std::exchange(my->afterBattle, {});
    if (!added.empty()) DialogManager.closeDialogByName("MapPve");
    for (const Json& row : added) present(row);
  });
}

void hearOfLevels() {
  my->session.on(PLAYER_LV_UP, [](const Json& change) {
    refetchPlots();
    SoundPlayer::play(SoundType::LV_UP);
    Platform::trackPlayerLevelUp(change["lv"].as<int>());
    Platform::doSubmitGameInfo();
  });
  my->session.on(PRODUCE_FINISH, [](const Json& row) {
    if (!Product{row}.isOld()) BuildingManager::updateBuildingLvUpState();
  });
  my->session.on({BUILDING_FINISH, PLAYER_LV_UP, PRODUCE_FINAL_END, PUSH_BUILDING_OPEN_TASK, PUSH_BUILDING_OPEN_PVE},
                 [](const Json&) { BuildingManager::updateBuildingLvUpState(); });
}

}  // namespace

TownArea::TownArea(Kind kind) {
  if (!my->areas[CITY] && !my->areas[FIELDS]) {
    hearQueues();
    hearOfNewBuildings();
    hearOfLevels();
  }
  my->areas.at(kind) = this;
}
TownArea::~TownArea() { std::ranges::replace(my->areas, this, nullptr); }

bool BuildingManager::isResourceFiled(int64_t pos) { return pos > 100 && pos < 1000; }
bool BuildingManager::isResourceFiledType(int type) { return type >= BuildingType::FIELD_COIN && type <= BuildingType::FIELD_METAL; }

void BuildingManager::gotoBuilding(int pos, Fn arrived, double seconds) {
  GameUI::switchUI("City");
  if (const Widget item = itemAt(pos)) City::gotoPosition(item.place(), std::move(arrived), seconds);
}

void BuildingManager::openMenu(int pos, bool highlightUp) {
  constexpr int kNowhere = 10000;
  if (pos > kNowhere) return;
  closeMenu();
  gotoBuilding(pos);
  if (TownArea* const area = areaOf(pos)) area->openMenu(pos, highlightUp);
}

void BuildingManager::closeMenu() {
  for (TownArea* const area : my->areas)
    if (area) area->closeMenu();
}

void BuildingManager::updateBuildingLvUpState() {
  refetch(my->session, {InfoType::BUILDING_LV_UP}, [](bool ok) {
    if (ok) updateBuildingLvUpState_local();
  });
}
void BuildingManager::updateBuildingLvUpState_local() { mark(Uinfo::getInfoFromLocal(InfoType::BUILDING_LV_UP)); }

void BuildingManager::hideBuildingPos(int pos) { show(pos, false); }
void BuildingManager::showBuildingPos(int pos) { show(pos, true); }
Widget BuildingManager::itemAt(int pos) {
  const Plot* const plot = plotAt(pos);
  return plot ? plot->item() : Widget();
}
bool BuildingManager::checkBuildingHide(int pos) { return my->hidden.contains(pos); }
void BuildingManager::openBuildingPos(int pos) {
  my->hidden.erase(pos);
  showBuildingPos(pos);
}
void BuildingManager::cleanHidePos() { my->hidden.clear(); }
