// The player's city: a map with his buildings on it. It hears what is built and made there, and opens what belongs to the building he taps.
#include "game/city/city.h"

#include "engine/action.h"
#include "engine/log.h"
#include "game/bars/main_btn_bar.h"
#include "game/city/building_item.h"
#include "game/city/building_manager.h"
#include "game/city/building_menu.h"
#include "game/city/city_camera.h"
#include "game/city/new_building.h"
#include "game/city/patrol.h"
#include "game/city/produce_team.h"
#include "game/city/resource_field.h"
#include "game/city/scenery.h"
#include "game/city/town.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/rows.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/switches.h"
#include "game/player/wall.h"
#include "game/player/year.h"
#include "game/ui/captions.h"
#include "game/ui/effects.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

class CityScreen : public Dialog, public TownArea {
 public:
  CityScreen() : TownArea(CITY) {
    show(Uinfo::getInfoFromLocal(InfoType::BUILDING));
    if (at(BuildingType::HEROSTAR)) Uinfo::FUNCTION_ENABLE().HEROSTARBUILDING_OPEN = true;
    if (at(BuildingType::WALL)) UinfoInterface::checkWall();
    keepReadable(ui["map"], {ui["name"], ui["building_bubble"], ui["state"]});
    listen();
  }

  BuildingItem* at(int64_t pos) override {
    const auto found = buildings.find(pos);
    return found == buildings.end() ? nullptr : &found->second;
  }
  void finished(int pos, BuildingState) override {
    constexpr int kIron = 10;                              // the palace's level from which on he sees how much he has
    const BuildingItem& building = *at(pos);
    PropertyInfo::setBuildingLvByType(building.type(), building.level());
    if (building.type() == BuildingType::BARRACKS_MILITIA) refetch(life, {InfoType::SOLDIERS});
    if (building.type() == BuildingType::WALL) UinfoInterface::checkWall();
    if (building.type() == BuildingType::PALACE && building.level() == kIron) EventCenter::dispatchEvent(EventName::RESOURCE_INFO_UPDATED);
    if (building.level() > 0) guideTo(building.type());
    enliven();
  }
  void refetchPlots(Fn then) override {
    refetch(life, {InfoType::BUILDING}, [this, then = std::move(then)](bool ok) {
      const std::vector<Json> added = ok ? show(Uinfo::getInfoFromLocal(InfoType::BUILDING)) : std::vector<Json>();
      for (const Json& row : added) present(row);
      if (!added.empty()) ProduceTeam::refreshLocal();     // something may wait in them
      if (then) then();
    });
  }
  void openMenu(int pos, bool highlightUp) override {
    if (const BuildingItem* const building = at(pos)) openMenu(*building, highlightUp);
  }
  void closeMenu() override { menu.close(); }

  void gotoPosition(Point onMap, double seconds, Fn arrived) { camera.gotoPosition(onMap, seconds, std::move(arrived)); }
  void findItemAndDo(int pos, std::string_view button, const Json& argument, bool press) {
    constexpr double kHold = 0.75, kPulse = 0.35, kEnter = 0.7, kPress = 0.8;
    BuildingItem* const building = at(pos);
    if (!building) return;
    BuildingManager::gotoBuilding(pos);
    if (building->state() == BuildingState::UNLOCK) return;
    if (building->isReady()) return building->remindProduceReady();
    shown.after(kHold, [hold = holdTouches()] {});
    if (!building->hasLevels() && building->state() != BuildingState::UNDER_BUILT) {
      building->item().node()->run(sequence(wait(kPulse), scaleTo(0.15, {1.1f, 1.1f}), scaleTo(0.15, {1, 1})));
      return shown.after(kEnter, [building, argument] { BuildingMenu::entry(*building, argument); });
    }
    tapped(*building);
    menu.glow(button);
    if (press)
      shown.after(kPress, [this, building, name = std::string(button), argument] {
        const bool closed = name == "in" && building->state() == BuildingState::UNDER_BUILT;     // he may enter it himself
        if (!closed) menu.press(name, argument);
      });
  }

 private:
  std::map<int64_t, BuildingItem> buildings;               // by position
  Patrol patrol{ui["map"], [this] { return menu.openedFor() != nullptr; }};
  bool hasScenery = false;
  int seen = 0;                                            // the palace's level, by which the town is drawn
  BuildingMenu menu{ui["building_menu"]};
  const BuildingItem* left = nullptr;                      // whose menu this touch has closed
  CityCamera camera{ui["map"], [this] { touched(); }, [this](Point at) { tapped(at); }};

  void open(const Args&) override {
    constexpr Point kStart{-997, -637};                    // the palace, the barracks and the tavern stand clear of the bars
    ResourceField::create();
    if (const auto raid = ResourceField::raided())         // a new lord sees at once what he is told of, above those who tell it
      camera.onShow(Point{0.57f * WIN_SIZE().width, 0.71f * WIN_SIZE().height} - *raid);
    else
      camera.onShow(kStart + Point{0, GetScreenHeightDis() / 2});          // a tall screen has room for the barracks below
    if (!std::exchange(hasScenery, true)) life.after(1, [this] { addScenery(ui["map"]); });      // its pictures take a moment
    show(Uinfo::getInfoFromLocal(InfoType::BUILDING));
  }
  void closed() override { touched(); }

  std::vector<Json> show(const Json& list) {               // returns what is new
    std::vector<Json> added;
    for (const Json& row : list) {
      const int type = Building{row}.type(), pos = Building{row}.pos();
      if (!ConfigData::find("building", type)) continue;
      const auto showIt = [&] {
        if (!at(pos)) {
          buildings.emplace(pos, BuildingItem(type, ui["map"]));
          added.push_back(row);
        }
        at(pos)->show(row);
        if (BuildingManager::checkBuildingHide(pos)) BuildingManager::hideBuildingPos(pos);
      };
      Errors::guarded("City", showIt, Errors::Harm::Slight);   // a server may know more kinds than this client
    }
    BuildingManager::updateBuildingLvUpState_local();
    ui["default_wall"].show(!at(BuildingType::WALL));
    const bool hasMarket = static_cast<bool>(rows::find(list, Building::kType, BuildingType::MARKET));
    if (BuildingItem* const help = at(BuildingType::HELP); help && hasMarket) help->show(false);         // the market stands on its place
    enliven();
    return added;
  }

  void follow() {                                          // the server raises some by itself, also while the device sleeps
    bool changes = false;
    for (const Json& row : Uinfo::getInfoFromLocal(InfoType::BUILDING)) {
      BuildingItem* const building = at(Building{row}.pos());
      if (!building || building->level() == Building{row}.level()) continue;
      building->show(row);
      changes = true;
    }
    if (changes) enliven();
  }

  void enliven() {                                         // with as many as the city feeds
    const auto level = [this](int type) { return at(type) ? at(type)->level() : 0; };
    patrol.grow(level(BuildingType::WALL), level(BuildingType::BARRACKS_FOOT), static_cast<int>(Uinfo::getPlayerLv()));
    const int palace = level(BuildingType::PALACE);
    const int before = std::exchange(seen, palace);
    const bool ages = before > 0 && palace > before && getAge(palace) != getAge(before);
    if (ages)
      rebuild();
    else
      showTown(ui["map"], palace);
  }
  void turn() {                                            // the year
    showTown(ui["map"], seen);
    for (auto& [pos, building] : buildings) building.dress();
  }
  void rebuild() {                                         // another age: the town stands there anew when the dust has settled
    constexpr double kDust = 0.25;
    celebrateTown(life, ui["map"]);
    for (const auto& [pos, building] : buildings) playOnce(life, building.item()["site"], "smoke");
    life.after(kDust, [this] {
      showTown(ui["map"], seen);
      for (auto& [pos, building] : buildings) building.dress();
    });
  }

  static void present(const Json& row) {                   // a new building
    const int type = Building{row}.type();
    if (type == BuildingType::HEROSTAR && !std::exchange(Uinfo::FUNCTION_ENABLE().HEROSTARBUILDING_OPEN, true)) {
      showNewBuilding(Building{row}.pos(), type);
      EventCenter::dispatchEvent(EventName::BUILDING_UNLOCK, row);
    } else if (type == BuildingType::MARKET) {
      guideTo(type);
    }
  }
  static void guideTo(int type) {                          // to a building that he has not entered yet
    EventCenter::dispatchEvent(EventName::INVOKE_NOT_TASK_GUIDE, Json::map({{"dwGuideType", 1}, {"lpParam", type}}));
  }

  void listen() {
    using namespace EventName;
    const auto onProduce = [this](Event event, auto act) {
      life.on(event, [this, act](const Json& row) {
        if (BuildingItem* const building = at(Product{row}.building())) act(*building, row);
      });
    };
    onProduce(PRODUCE_START, [](BuildingItem& building, const Json& row) { building.produce(row); });
    onProduce(PRODUCE_UPDATE, [](BuildingItem& building, const Json& row) { building.produce(row); });
    onProduce(PRODUCE_FINISH, [](BuildingItem& building, const Json&) { building.produced(); });
    onProduce(PRODUCE_FINAL_END, [](BuildingItem& building, const Json&) { building.endProducing(); });
    life.on(INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::BUILDING.name) follow();
    });
    life.on(WALL_UPDATE, [this](const Json& news) {
      if (BuildingItem* const wall = at(BuildingType::WALL)) wall->broken(news["isBroken"].whole() == 1);
    });
    life.on(ON_TASK_UPDATED, [this](const Json&) {
      if (BuildingItem* const library = at(BuildingType::LIBRARY)) library->guide();
    });
    life.on(SEASON_UPDATE, [this](const Json&) { turn(); });
    life.on(ENTER_BUILDING, [this](const Json& pos) { findItemAndDo(pos.as<int>(), "in", {}, true); });
  }

  bool escape() override { return touched(); }
  bool touched() {                                         // closes the menu around a building or a field; false when none was open
    left = menu.openedFor();
    menu.close();
    return ResourceField::touched() || left;
  }
  void tapped(Point onMap) {                               // the foremost one there
    const Point at = ui["map"].node()->toWorld(onMap);
    BuildingItem* found = nullptr;
    for (auto& [pos, building] : buildings) {
      const bool below = found && found->item().node()->order() >= building.item().node()->order();
      if (!below && building.covers(at)) found = &building;
    }
    if (!found) {
      tellOfGround(onMap);
      return ResourceField::tapped(at);
    }
    if (found->isReady() || found != left) tapped(*found);
  }
  void tellOfGround(Point onMap) {                         // where nothing can be built yet
    const int type = plannedAt(onMap);
    const int64_t palace = type && !at(type) ? ConfigData::find("building_unlock", type, type)["main_lv"].whole() : 0;
    if (palace > Uinfo::getBuildingLvByType(BuildingType::PALACE))
      tell(Tell::Toast, runs("官府升至{1}级后，这里可以建造{2}。", {}, {palace, ConfigData::getBuildingName(type)}));
  }
  void tapped(BuildingItem& building) {
    building.tapped();
    if (building.isReady())
      building.harvest();
    else
      openMenu(building);
  }
  void openMenu(const BuildingItem& building, bool highlightUp = false) {
    camera.gotoPosition(building.item().place(), City::kGoSeconds);
    if (building.isReady())
      building.remindProduceReady();
    else
      menu.open(building, highlightUp);
  }
};

const DialogEntry<CityScreen> entry{"City", {.layout = "City", .host = Host::Main}};
CityScreen* made() { return static_cast<CityScreen*>(hostOf(Host::Main).getDialogByName("City")); }   // shown or not

}  // namespace

Widget City::map() {
  const CityScreen* const city = made();
  return city ? city->root()["map"] : Widget();
}
void City::refreshBuildingInfoOnly(Scope& scope, Fn then) {
  if (CityScreen* const city = made()) city->refetchPlots(scope.guard(std::move(then)));
}
void City::gotoPosition(Point onMap, Fn arrived, double seconds) {
  if (CityScreen* const city = entry.shown()) city->gotoPosition(onMap, seconds, std::move(arrived));
}
void City::findItemAndDo(int pos, std::string_view button, const Json& argument, bool press) {
  if (CityScreen* const city = made()) city->findItemAndDo(pos, button, argument, press);
}
