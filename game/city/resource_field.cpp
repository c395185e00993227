#include "game/city/resource_field.h"

#include <array>
#include <map>

#include "engine/action.h"
#include "game/city/building_manager.h"
#include "game/city/city.h"
#include "game/city/harvest_ranks.h"
#include "game/city/jobs.h"
#include "game/city/resource_field_item.h"
#include "game/city/resource_field_menu.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/building.h"
#include "game/player/hero.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/year.h"
#include "game/shell/game_ui.h"
#include "game/ui/guide_hand.h"
#include "game/ui/hold.h"
#include "game/ui/message_manager.h"

namespace {

using namespace EventName;

constexpr int kArea = 100;                                 // positions of an area: its kind times that, and a number from 1

// Where they stand on the map, 150 below.
constexpr std::array<std::array<Point, 16>, 4> kPlaces{{
    // clang-format off
    {{{1863, 568}, {1961, 515}, {1749, 508}, {1847, 455}, {2059, 462}, {2157, 409}, {1945, 402}, {2043, 349},
      {1977, 628}, {2075, 575}, {2173, 522}, {2271, 469}, {2027, 236}, {2141, 296}, {2255, 356}, {1929, 289}}},
    {{{1315, 418}, {1220, 374}, {1125, 330}, {1125, 242}, {1505, 418}, {1600, 374}, {1410, 374}, {1505, 330},
      {1315, 330}, {1410, 286}, {1220, 286}, {1315, 242}, {1505, 242}, {1600, 286}, {1695, 330}, {1695, 242}}},
    {{{905, 500}, {1005, 450}, {815, 455}, {915, 405}, {700, 605}, {800, 555}, {610, 560}, {710, 510},
      {630, 455}, {730, 405}, {540, 410}, {640, 360}, {830, 345}, {735, 298}, {640, 250}, {545, 305}}},
    {{{2484, 955}, {2583, 910}, {2385, 910}, {2484, 865}, {2706, 1082}, {2805, 1037}, {2607, 1037}, {2706, 992},
      {2710, 830}, {2809, 785}, {2611, 785}, {2710, 740}, {2932, 950}, {3031, 905}, {2833, 905}, {2932, 860}}},
    // clang-format on
}};
constexpr Point kRaised{0, 150};

class Fields final : public TownArea {
 public:
  Fields() : TownArea(FIELDS) {
    for (int area = 1; area <= std::ssize(kPlaces); ++area)
      for (int number = 1; number <= std::ssize(kPlaces[0]); ++number) {
        const int pos = area * kArea + number;
        fields.emplace(pos, ResourceFieldItem(pos, City::map(), kPlaces.at(area - 1).at(number - 1) + kRaised));
      }
  }

  void take(const Json& rows, bool isFirst = false) {      // from the server
    if (isFirst) ranks = HarvestRanks(rows);
    for (const Json& row : rows)
      if (ResourceFieldItem* const field = at(Building{row}.pos())) take(*field, row, isFirst);
  }

  void finished(int pos, BuildingState work) override {
    if (work == BuildingState::UNDER_DELETE)
      ranks.remove(pos);
    else
      ranks.put(pos, at(pos)->type());
    refetchPlots({});
  }
  void refetchPlots(Fn then) override {
    refetch(session(), {InfoType::RESOURCE_BUILDING}, [this, then = std::move(then)](bool ok) {
      if (ok) take(Uinfo::getInfoFromLocal(InfoType::RESOURCE_BUILDING));
      if (then) then();
    });
  }
  void openMenu(int pos, bool highlightUp) override {
    ResourceFieldItem* const field = at(pos);
    if (!field) return;
    if (field->state() > BuildingState::NORMAL)
      openSpeedUp(field->info(), WAY_TYPE::BUILDING_UPDATE_RES, field->nextType());
    else
      open(*field, highlightUp);
  }
  void closeMenu() override { menu.close(); }

  ResourceFieldItem* at(int64_t pos) override {
    const auto found = fields.find(pos);
    return found == fields.end() ? nullptr : &found->second;
  }
  const std::map<int64_t, ResourceFieldItem>& all() const { return fields; }

  bool touched() {
    left = menu.openedFor();
    menu.close();
    return left != nullptr;
  }
  void tapped(Point inWorld) {
    for (const auto& [pos, field] : fields)
      if (field.hasSignAt(inWorld)) return field.state() == BuildingState::LOCK ? open(field) : openDialog("Office", "res");
    constexpr double kNear = 1.25;                         // what stands there rises above its ground
    const auto nearest = std::ranges::min_element(fields, {}, [&](const auto& each) { return each.second.away(inWorld); });
    if (const ResourceFieldItem& field = nearest->second; field.away(inWorld) <= kNear && &field != left) open(field);
  }

  void dress() {                                           // for another season
    for (auto& [pos, field] : fields) field.dress();
  }

  void rankNew(const Json& row) { ranks.put(Building{row}.pos(), Building{row}.type()); }

  void leadTo(int pos, bool press) {
    constexpr double kPulse = 0.2, kHold = 0.8, kPress = 1;
    const ResourceFieldItem* const field = at(pos);
    if (!field) return;
    BuildingManager::gotoBuilding(pos);
    const BuildingState state = field->state();
    if (state == BuildingState::NONE || state == BuildingState::LOCK || state == BuildingState::UNDER_BUILT) return;
    session().after(kHold, [hold = holdTouches()] {});
    if (state != BuildingState::UNLOCK) {
      open(*field, true);
      if (press) session().after(kPress, [this] { menu.up(); });
      return;
    }
    field->item().node()->run(
        sequence(wait(kHold / 2), scaleTo(kPulse, {1.1f, 1.1f}), scaleTo(kPulse, {1, 1}), call([this, field] { open(*field); })));
  }

 private:
  void take(ResourceFieldItem& field, const Json& row, bool isFirst) {
    const BuildingState before = field.state();
    const int levies = row["free_count"].as<int>();
    field.show(row);
    field.levy(ranks.kindOf(field.pos(), field.type(), levies));
    Uinfo::setTaxCount(levies);
    if (BuildingManager::checkBuildingHide(field.pos())) field.show(false);
    if (before == BuildingState::NONE && !isFirst) EventCenter::dispatchEvent(BUILDING_UNLOCK, row);
  }

  void open(const ResourceFieldItem& field, bool highlightUp = false) {
    removeGuideHand(field.item());                         // a guide that led here ends
    switch (field.state()) {
      case BuildingState::NONE: return;
      case BuildingState::LOCK: return unlock(field);
      case BuildingState::UNLOCK: return openDialog(canChangeKinds() ? "ResourceSwitch" : "ModUpgrade", field.info());
      default: break;
    }
    City::gotoPosition(field.item().place());
    if (field.state() == BuildingState::NORMAL) return menu.show(field, highlightUp);
    const bool builds = field.state() == BuildingState::UNDER_BUILT;
    openSpeedUp(field.info(), builds ? WAY_TYPE::RESOURCEFIELD_UPDATE_SPEEDUP : WAY_TYPE::RESOURCEFIELD_DESTROY_SPEEDUP, field.nextType());
  }

  void unlock(const ResourceFieldItem& field) {
    const FieldOpening opening = field.opening();
    const Fn unlock = session().guard([this, story = opening.condition().text()] { unlockByStory(story); });
    switch (opening.way()) {
      case ResourceFieldItem::Plan: return openDialog("ResourcePiece", field.info());
      case ResourceFieldItem::Battle: return openDialog("ResourceUnlock2", true, unlock);       // robbers hold it
      case ResourceFieldItem::Rescue: return openDialog("ResourceUnlock2", false, unlock);
      default: break;                                      // a mission of the campaign does it
    }
  }
  void unlockByStory(const std::string& story) {
    ask(session(), Request("unlockStoryBuilding", story).tell(Tell::Toast), [this](const Reply& reply) {
      MessageManager::show(tr("成功解锁！"));
      const Json rows = reply.el(2), hero = reply.el(3);
      for (const Json& row : rows) {
        PropertyInfo::setResBuildingInfoByInfo(row);
        rankNew(row);
      }
      take(rows);
      if (const Json won = rows.el(1)) BuildingManager::gotoBuilding(Building{won}.pos());         // after a fight the view begins at the palace
      if (Hero{hero}.id() != 0) addItems({{HERO_CARD, Hero{hero}.id(), hero}}, Show::News);
    });
  }

  std::map<int64_t, ResourceFieldItem> fields;             // by position
  ResourceFieldMenu menu{City::map()["ResourceFieldMenu"]};
  const ResourceFieldItem* left = nullptr;                 // whose menu this touch has closed
  HarvestRanks ranks;
};

struct State {
  Scope& session;
  std::unique_ptr<Fields> fields{};
};
SessionState<State> my;

const Loads entry{Loads::FIELDS, ResourceField::create};

}  // namespace

void ResourceField::create() {
  constexpr double kRefresh = 360;
  if (my->fields || !City::map()) return;
  my->fields = std::make_unique<Fields>();
  my->fields->take(Uinfo::getInfoFromLocal(InfoType::RESOURCE_BUILDING), true);
  my->session.every(kRefresh, [] { refreshWithServer(); });
  my->session.on({RES_FIELDS_UPDATE, RESFIELD_UPDATE, PROCESS_ACTIVE, FLY_AWAY}, [](const Json&) { refreshWithServer(); });
  my->session.on(SEASON_UPDATE, [](const Json&) { my->fields->dress(); });
  my->session.atEnd([] { my->fields.reset(); });
}
void ResourceField::refreshWithServer(Fn then) {
  if (my->fields) my->fields->refetchPlots(std::move(then));
}

void ResourceField::doUnlockField(int pos) {
  ask(my->session, Request("unLockResBuilding", pos).tell(Tell::Toast).store(spent(3)), [](const Reply& reply) {
    MessageManager::show(tr("成功解锁！"));
    my->fields->rankNew(reply.el(2));
    refreshWithServer();
  });
}

void ResourceField::findItemAndDo(int pos, bool press) {
  if (my->fields) my->fields->leadTo(pos, press);
}

std::vector<ResourceField::Field> ResourceField::getAllFieldsInfo2() {
  std::vector<Field> all;
  if (!my->fields) return all;
  int area = 0;                                            // the last one in which a field was missing
  for (const auto& [pos, field] : my->fields->all()) {
    if (pos / kArea == area) continue;
    if (field.state() == BuildingState::NONE)
      area = field.pos() / kArea;
    else
      all.push_back({field.pos(), field.type(), field.level(), field.canUp()});
  }
  return all;
}
int ResourceField::getResItemByTypeLv(int area, int level) {
  if (!my->fields) return 0;
  for (const auto& [pos, field] : my->fields->all())
    if (pos / kArea == area && field.state() != BuildingState::NONE && field.level() < level) return field.pos();
  return 0;
}

std::optional<Point> ResourceField::raided() {
  if (!my->fields) return {};
  const auto& all = my->fields->all();
  const auto found = std::ranges::find_if(all, [](const auto& each) { return each.second.raided(); });
  return found == all.end() ? std::nullopt : std::optional(found->second.item().place());
}
bool ResourceField::touched() { return my->fields && my->fields->touched(); }
void ResourceField::tapped(Point inWorld) {
  if (my->fields) my->fields->tapped(inWorld);
}
