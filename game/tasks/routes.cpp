/*
 * Leads the player to a screen, a building, a button or a spot in the world. Numbers of tasks and
 * panels are first turned into a Place, by kTasks and kPanels, and goTo() then looks that Place up
 * in kRoutes, tests its locks and runs its action. Tasks whose way depends on their numbers have a
 * function of their own, which mostly ends in goTo() again, so the locks hold there too. The
 * searches in the world go round goTo() and therefore ask hasWorld() themselves. Nothing is
 * remembered between calls: levels and locks are read afresh each time.
 */
#include "game/tasks/routes.h"

#include "game/bars/main_btn_bar.h"
#include "game/buildings/academy.h"
#include "game/city/building_manager.h"
#include "game/city/resource_field.h"
#include "game/config/ids.h"
#include "game/items/remedy.h"
#include "game/player/activity.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/records.h"
#include "game/player/wild_wins.h"
#include "game/shell/game_ui.h"
#include "game/tasks/guide_types.h"
#include "game/ui/guide_hand.h"
#include "game/world/seek.h"

namespace {

using namespace BuildingType;

constexpr const char* kClosed = "暂未开启";

// Takes both forms of detail: a bare position has no elements and is read itself, while of
// [position, argument] the first element counts.
int posOf(const Json& detail) { return (detail.size() ? detail.el(1) : detail).as<int>(); }

// A resource field is given its position alone; the button and the second element of detail matter
// only for the other buildings.
void mark(const Json& detail, const char* button) {        // never pressed: that is for him to do
  const int pos = posOf(detail);
  if (BuildingManager::isResourceFiled(pos))
    ResourceField::findItemAndDo(pos, false);
  else
    City::findItemAndDo(pos, button, detail.el(2), false);
}

void show(int pos) {                                       // the hand stays until he taps there, or has long forgotten it
  constexpr double kPointing = 60;
  constexpr float kAbove = 70, kSign = 110;                // kSign: of a story, over a field that is still closed
  const Widget plot = BuildingManager::itemAt(pos);
  // Only a resource field can count as closed here, so a building in the city never gets the extra
  // height for the sign.
  const bool isClosed = BuildingManager::isResourceFiled(pos) && !Uinfo::getBinfoByPos(pos)["is_unlock"].flag();
  BuildingManager::gotoBuilding(pos);
  // The view has moved by now even if the plot has no widget; only the hand needs one to hang on.
  if (!plot) return;
  // On a plot of 200 by 100 the hand points at (100, 120), and over a closed field at (100, 230),
  // clear of the sign.
  showGuideHand(plot, Hand::Down, true, Point{plot.size().width / 2, plot.size().height / 2 + kAbove + (isClosed ? kSign : 0)});
  removeGuideHand(plot, kPointing);
}

// The first hero of the army with a quality above 1 is taken, in the order of ids(). The return
// leaves the loop, so the message appears only when nobody qualifies.
void washHero() {
  for (const int hero : HeroOperate::ids(Duty::Army))
    if (HeroOperate::getHeroByHid(hero).quality() > 1) return openDialog("HeroWash", hero, 1);
  tell(Tell::Toast, runs("当前无可洗髓武将"));
}
// The order is the priority: 1004 is opened only if there is no 1003. With neither, nothing opens.
void openPacks() {
  for (const int packs : {1003, 1004})
    if (Uinfo::getActivityInfo(packs)) return openDialog("ActivityList", packs);
}

// For screens that need no detail: whatever goTo() was given is dropped. A screen that wants it,
// such as HeroStore, has its own lambda in the table.
template <class Dialog> auto opens(Dialog name) {
  return [name](const Json&) { openDialog(name); };
}
// The button is looked up when the route is taken, not when kRoutes is filled at program start.
// The name is kept as a bare pointer, so pass string literals.
auto pointsAt(const char* button) {
  return [button](const Json&) { MainBtnBar::addGuideHand(MainBtnBar::button(button)); };
}
bool hasWorld() { return MainBtnBar::checkFuncOpen("world"); }
bool hasCampaign() { return MainBtnBar::checkFuncOpen("pve"); }

// Both locks are optional: a null isOpen means that the tutorial doesn't hold the place back, and
// a default gate sets no condition of its own. goTo() asks isOpen first.
struct Route {
  Place place;
  std::function<void(const Json& detail)> go;
  Gate gate{};
  bool (*isOpen)() = nullptr;                              // by the tutorial
};
// Each Place but Nowhere has one row, so the order of rows doesn't matter. A new Place needs a row
// here, or goTo() returns false without a word.
const Route kRoutes[] = {
    {Place::Plot, [](const Json& pos) { show(posOf(pos)); }},
    {Place::Menu, [](const Json& pos) { BuildingManager::openMenu(posOf(pos)); }},
    {Place::Enter, [](const Json& detail) { mark(detail, "in"); }},
    {Place::Raise, [](const Json& detail) { mark(detail, "up"); }},
    {Place::Hurry, [](const Json& detail) { mark(detail, "speedup"); }},
    {Place::Office, opens("Office")},
    {Place::Officer, [](const Json&) { openDialog("Office", Json(), Json(), true); }},
    {Place::Rank, opens("StateOfficeUp")},
    {Place::Research, [](const Json&) { openDialog("ModTech", TECH_TYPE::NORMAL_TECH); }, {.building = LIBRARY, .text = kClosed}},
    {Place::Researcher,
     [](const Json&) { openDialog("ModTech", TECH_TYPE::NORMAL_TECH, Json(), Json(), Json(), true); },
     {.building = LIBRARY, .text = kClosed}},
    {Place::Forge, opens("EquipComb"), {.building = BLACKSMITH, .text = kClosed}},
    {Place::Smith, [](const Json&) { openDialog("EquipComb", Json(), Json(), Json(), true); }, {.building = BLACKSMITH, .text = kClosed}},
    {Place::Wash, opens("ModWash"), {.building = WASH, .text = kClosed}},
    {Place::Artifacts, [](const Json&) { openDialog("WeaponMod", true); }, {.level = 50, .text = kClosed}},
    {Place::Heroes, opens("HeroModNext")},
    {Place::HeroStore, [](const Json& hero) { openDialog("HeroStore", hero); }},
    {Place::HeroWash, [](const Json&) { washHero(); }},
    {Place::Campaign, [](const Json& mission) { openDialog("MapPve", mission); }, {}, hasCampaign},
    {Place::City, [](const Json&) { GameUI::fadeTo("City"); }},
    {Place::World, [](const Json&) { GameUI::fadeTo("MapModNext"); }, {}, hasWorld},
    {Place::Naming, opens("ChangeNameFree")},
    {Place::Tasks, [](const Json&) { openDialog("ModTask", true); }},
    {Place::Branches, [](const Json&) { openDialog("ModTask", false, true); }},
    {Place::Guider, opens("PlayerGuider")},
    {Place::Gifts, [](const Json&) { openShop(Shelf::GIFTS); }, {.building = SHOP, .text = kClosed}},
    {Place::Recharge, [](const Json&) { openCharge(); }},
    {Place::Welfare, [](const Json&) { openPacks(); }},
    {Place::CityButton, pointsAt("btn_tocity")},
    {Place::WorldButton, pointsAt("btn_toworld")},
    {Place::CampaignButton, pointsAt("btn_topve")},
    {Place::HeroesButton, pointsAt("btn_hero")},
};

// ---- Tasks. need: the numbers that a task names

using Need = std::vector<int64_t>;
// A number that the task doesn't name reads as 0, so the functions below test for 0 or for a range
// and never for the size.
int64_t at(const Need& need, size_t place) { return place < need.size() ? need[place] : 0; }

// If 12 is a type of resource field, its position becomes 1201; for other buildings the type is
// the position. A second number of 1 asks for the building itself, so the plot is shown; with
// other numbers the way to the next level is marked.
void build(const Need& need) {                             // the first field stands for its kind
  const int type = static_cast<int>(at(need, 0)), pos = BuildingManager::isResourceFiledType(type) ? type * 100 + 1 : type;
  goTo(at(need, 1) == 1 ? Place::Plot : Place::Raise, pos);
}
void improveField(const Need& need) {
  const int pos = ResourceField::getResItemByTypeLv(static_cast<int>(at(need, 0)), static_cast<int>(at(need, 1)));
  // Position 0 means that no such field was found, and he is led nowhere. A field of level 0 has
  // nothing to raise yet, so only its plot is shown.
  if (pos) goTo(Building{Uinfo::getBinfoByPos(pos)}.level() > 0 ? Place::Raise : Place::Plot, pos);
}
void work(Place place, int pos) {                          // where nothing stands yet, he has to build first
  goTo(Building{Uinfo::getBinfoByPos(pos)}.level() > 0 ? place : Place::Plot, pos);
}
void research(const Need& need) {                          // what the academy doesn't teach yet he would look for in vain
  const Tech tech = Tech::of(static_cast<int>(at(need, 0)));
  // The message doesn't end the function: he is led to the academy all the same, where its level
  // can be raised.
  if (academyLevelFor(tech) > Uinfo::getBuildingLvByType(LIBRARY)) tellAcademyLevelFor(tech);
  // The second element reaches findItemAndDo() through mark(), as what the screen is opened with.
  goTo(Place::Enter, Json::array({LIBRARY, at(need, 0)}));
}
void recruit(const Need& need) {
  // Troops count from 1 in this order, so 2 leads to the archers. Keep the order when adding one.
  // A missing number reads as 0 and falls out of the range below.
  constexpr int kBarracks[] = {BARRACKS_FOOT, BARRACKS_ARCHER, BARRACKS_CAVALRY};
  if (const int64_t troop = at(need, 0); troop >= 1 && troop <= std::ssize(kBarracks)) work(Place::Enter, kBarracks[troop - 1]);
}
// seekLand() knows nothing of the routes and their locks, so the world is checked here. When it is
// closed, going to Place::World fails at the same check and brings the message.
void seek(std::function<bool(const Land&)> isWanted) {
  if (hasWorld())
    seekLand(std::move(isWanted));
  else
    goTo(Place::World);                                    // which says so
}
void seekBandits(const Need& need) {                       // those that he may fight by now: one level comes after the other
  // With a level() of 3, next is 4. A task for 6 tells him so and looks for 4; a task for 2 looks
  // for 2 without a message.
  const int64_t next = WildWins{Uinfo::getInfoFromLocal(InfoType::WILD_WINS)}.level() + 1;
  // hasWorld() is asked here as well, or he would be told of bandits and of the closed world at
  // once.
  if (next < at(need, 0) && hasWorld()) tell(Tell::Toast, runs("流寇要一级一级地挑战，先去会会{1}级的", {}, {next}));
  // The level is copied into the test, since need belongs to leadTo() and is gone when that
  // returns.
  seek([level = std::min(at(need, 0), next)](const Land& land) { return land.type() == LandType::BANDITS && land.ownLevel() == level; });
}
void seekHarvest(const Need&) {
  seek([](const Land& land) { return land.kind().group == LandKind::Group::Resource && !land.isGathered(); });
}
void hire(const Need& need) {
  // Kinds count from 1 in this order: 2 leads to Place::Researcher. Other numbers do nothing, and
  // the gates of these places still apply.
  constexpr Place kPlaces[] = {Place::Smith, Place::Researcher, Place::Officer};
  if (const int64_t kind = at(need, 0); kind >= 1 && kind <= std::ssize(kPlaces)) goTo(kPlaces[kind - 1]);
}

// If go is set, it alone decides and the fields place, building and argument are ignored. A
// building of 0 means that the argument is passed on by itself.
struct TaskRoute {
  std::vector<int> types;
  Place place = Place::Nowhere;
  int building = 0;
  int64_t argument = 0;                                    // kNamed: the first number of the task
  void (*go)(const Need&) = nullptr;                       // where the way depends on it
};
// A mark and not a value: a row can't pass -1 itself as its argument.
constexpr int64_t kNamed = -1;
// The first row that lists the type wins, and no type stands in two rows. A type without a row
// leads nowhere. For type 2 the position is put together from both numbers: {3, 2} gives 302.
const TaskRoute kTasks[] = {
    {.types = {1}, .go = build},
    {.types = {2}, .go = [](const Need& need) { goTo(Place::Plot, at(need, 0) * 100 + at(need, 1)); }},
    {.types = {103}, .go = [](const Need& need) { work(Place::Raise, static_cast<int>(at(need, 0))); }},
    {.types = {104}, .go = [](const Need& need) { goTo(Place::Plot, at(need, 0)); }},
    {.types = {1009}, .go = improveField},
    {.types = {1007}, .go = recruit},
    {.types = {26, 27}, .go = hire},
    {.types = {22, 29}, .place = Place::Campaign},
    {.types = {5, 1005}, .place = Place::Campaign, .argument = kNamed},
    {.types = {23}, .place = Place::HeroStore, .argument = kNamed},
    {.types = {37}, .place = Place::Enter, .building = TAVERN},
    {.types = {21, 25}, .go = research},
    {.types = {30, 10001, 1010}, .place = Place::Enter, .building = BLACKSMITH, .argument = kNamed},
    {.types = {10}, .place = Place::Artifacts},
    {.types = {1002, 100002}, .place = Place::Enter, .building = BARRACKS_FOOT},
    {.types = {100003}, .place = Place::Hurry, .building = BARRACKS_FOOT},
    {.types = {100004, 100030}, .place = Place::Office},
    {.types = {100031}, .place = Place::Rank},             // the hall of his state, which leads there too, opens much later
    {.types = {100005}, .place = Place::Enter, .building = SHOP, .argument = 13001},
    {.types = {100007, 100009}, .place = Place::Menu, .building = BLACKSMITH},
    {.types = {100008, 100010, 100026, 1008, 31, 36}, .place = Place::Heroes},
    {.types = {100011}, .place = Place::Enter, .building = JU_BAO_PEN},
    {.types = {100012}, .place = Place::Enter, .building = BARRACKS_CAVALRY},
    {.types = {100013}, .place = Place::Enter, .building = WASH},
    {.types = {100014}, .place = Place::Menu, .building = WALL},
    {.types = {100015}, .place = Place::Enter, .building = BARRACKS_ARCHER},
    {.types = {100019, 100020, 100021, 100022, 100023, 100024, 100025}, .place = Place::World},
    {.types = {34, 1006}, .go = seekBandits},
    {.types = {1001}, .go = [](const Need& need) { hasWorld() && at(need, 0) ? seekCastle(at(need, 0)) : void(goTo(Place::World)); }},
    {.types = {35}, .go = [](const Need& need) { hasWorld() ? seekTown(static_cast<int>(at(need, 0))) : void(goTo(Place::World)); }},
    {.types = {1000}, .go = seekHarvest},
    {.types = {100027}, .place = Place::Naming},
    {.types = {100028}, .place = Place::Forge},
    {.types = {100029}, .place = Place::Research},
    {.types = {100040}, .place = Place::CityButton},
    {.types = {100050}, .place = Place::WorldButton},
    {.types = {100060}, .place = Place::CampaignButton},
    {.types = {100090}, .place = Place::HeroesButton},
    {.types = {28}, .place = Place::Guider},
    {.types = {1011, 1013}, .place = Place::Enter, .building = METERIALS_WORKSHOP},
    {.types = {1012, 1034}, .place = Place::Plot, .building = METERIALS_WORKSHOP},
    {.types = {1015, 10003}, .place = Place::Branches},
};

// Panels carry no detail, so their screens open in the default way; the locks of the places apply
// as they do for tasks.
constexpr std::pair<int, Place> kPanels[] = {{PANEL_GUIDE_TYPE::PANEL_OFFICE, Place::Office},      {PANEL_GUIDE_TYPE::PANEL_TECH, Place::Research},
                                             {PANEL_GUIDE_TYPE::PANEL_EQUIP_COMB, Place::Forge},   {PANEL_GUIDE_TYPE::PANEL_WASH, Place::Wash},
                                             {PANEL_GUIDE_TYPE::PANEL_CITY, Place::City},          {PANEL_GUIDE_TYPE::PANEL_WORLD, Place::World},
                                             {PANEL_GUIDE_TYPE::PANEL_MAPPVE, Place::Campaign},    {PANEL_GUIDE_TYPE::PANEL_WEAPON, Place::Artifacts},
                                             {PANEL_GUIDE_TYPE::PANEL_HERO_WASH, Place::HeroWash}, {PANEL_GUIDE_TYPE::PANEL_CHARGE, Place::Recharge},
                                             {PANEL_GUIDE_TYPE::PANEL_ACT1003, Place::Welfare},    {PANEL_GUIDE_TYPE::PANEL_VIP_GIFT, Place::Gifts}};

}  // namespace

bool goTo(Place place, const Json& detail) {
  const auto route = std::ranges::find(kRoutes, place, &Route::place);
  if (route == std::end(kRoutes)) return false;
  // The lock of the tutorial comes first and returns at once, so the gate isn't asked as well and
  // he doesn't get two messages.
  if (route->isOpen && !route->isOpen()) {
    tell(Tell::Toast, runs("暂未开启〔by tasks〕"));
    return false;
  }
  if (!allowed(route->gate)) return false;
  route->go(detail);
  // True says that the locks let him through and the action has run, not that a screen is open:
  // washHero() may have ended in a message.
  return true;
}

void leadTo(const Task& task) {
  const auto route = std::ranges::find_if(kTasks, [&](const TaskRoute& each) { return std::ranges::count(each.types, task.type()) > 0; });
  if (route == std::end(kTasks)) return;
  const Need need = task.need();
  if (route->go) return route->go(need);
  // Type 5 with a first number of 7 gets the argument 7, while type 100005 gets 13001 whatever the
  // task names.
  const int64_t argument = route->argument == kNamed ? at(need, 0) : route->argument;
  // An argument of 0, also from a task without numbers, becomes an empty Json, so the screen opens
  // as if nothing had been asked for.
  const Json detail = argument ? Json(argument) : Json();
  // Type 30 with 7 passes [BLACKSMITH, 7], from which posOf() takes the building; type 5 with 7
  // passes just 7, the mission for the campaign.
  goTo(route->place, route->building ? Json::array({route->building, detail}) : detail);
}

bool guideToPanel(int panel) {
  const auto* const found = std::ranges::find(kPanels, panel, &std::pair<int, Place>::first);
  // The test for the end must stay on the left: it keeps an unknown panel from being dereferenced
  // and makes the answer false.
  return found != std::end(kPanels) && goTo(found->second);
}
