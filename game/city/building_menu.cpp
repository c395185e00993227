#include "game/city/building_menu.h"

#include <stdexcept>

#include "game/city/building_team.h"
#include "game/city/jobs.h"
#include "game/city/produce_team.h"
#include "game/config/ids.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/items/remedy.h"
#include "game/player/gate.h"
#include "game/player/task.h"
#include "game/player/vip.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

using namespace BuildingType;
constexpr const char* kButtons[] = {"in", "up", "speedup", "speedup2", "remove"};
constexpr Point kLeft{-118, -5}, kRight{118, -5}, kBelow{0, -85};

bool isBarracks(int type) { return type == BARRACKS_FOOT || type == BARRACKS_ARCHER || type == BARRACKS_CAVALRY || type == BARRACKS_MILITIA; }

bool servesOn(int type) {                                  // while its next level is being built
  return type == PALACE || type == WALL || type == WAREHOUSE || (type == LIBRARY && UinfoInterface::isVipFuncOpen(VIPFUNC::TECH_RESEARCH));
}

struct Choice {
  const char* button;
  Point place;
};
std::vector<Choice> choose(const BuildingItem& item) {
  const int type = item.type();
  switch (item.state()) {
    case BuildingState::UNDER_BUILT:
      if (servesOn(type)) return {{"in", kRight}, {"speedup2", kLeft}};
      return {{"speedup", kLeft}, {"speedup2", kRight}};
    case BuildingState::PRODUCING:
      if (isBarracks(type)) return {{"in", kRight}, {"speedup2", kLeft}};
      if (type == METERIALS_WORKSHOP || servesOn(type)) return {{"up", kLeft}, {"in", kRight}};
      return {{"in", kRight}, {"speedup", kLeft}};
    default: break;
  }
  const bool canGrow = static_cast<bool>(ConfigData::getBuildingInfo(type, item.level() + 1));
  const bool canChange = type == BARRACKS_MILITIA && canChangeKinds();
  if (canGrow && canChange) return {{"up", kLeft}, {"in", kRight}, {"remove", kBelow}};
  if (canGrow) return {{"up", kLeft}, {"in", kRight}};
  if (canChange) return {{"remove", kLeft}, {"in", kRight}};
  return {{"in", kBelow}};
}

// The button that a task asks for.
std::string_view wanted(const BuildingItem& item, bool highlightUp) {
  constexpr int kHurryRecruits = 100003;                   // kind of task
  const bool hurries = isBarracks(item.type()) && UinfoInterface::hasTaskByType(kHurryRecruits);
  if (item.state() == BuildingState::PRODUCING && isBarracks(item.type())) return hurries ? "speedup2" : "";
  if (highlightUp || isWanted(item.type())) return "up";
  return hurries || item.wantsResearch() ? "in" : "";      // without recruits there is nothing to hurry
}

const char* dialogOf(int type) {
  // clang-format off
  constexpr std::pair<int, const char*> kDialogs[] = {
      {LIBRARY, "ModTech"}, {WAREHOUSE, "Storage"}, {WALL, "DefenseModNext"}, {PALACE, "Office"}, {TAVERN, "HeroStore"}, {WASH, "ModWash_Preview"},
      {BLACKSMITH, "ModEquipComb_Preview"}, {BARRACKS_FOOT, "SoldierEmploy"}, {BARRACKS_ARCHER, "SoldierEmploy"}, {BARRACKS_CAVALRY, "SoldierEmploy"},
      {BARRACKS_MILITIA, "SoldierEmploy"}, {METERIALS_WORKSHOP, "WorkShop"}, {COUNSELLOR, "Cabinet"}, {SHOP, "Shop"}, {HELP, "ModHelp"},
      {JU_BAO_PEN, "TreasureBowl"}, {MARKET, "ModMarket"}, {HEROSTAR, "HeroStar"}};
  // clang-format on
  for (const auto& [building, dialog] : kDialogs)
    if (building == type) return dialog;
  throw std::logic_error(fmt::format("Can't find the entry of buildingType: {}", type));
}

bool finishNow(const BuildingItem& item) {
  const BuildingState state = item.state();
  if (state == BuildingState::PRODUCING)
    ProduceTeam::quickProduce(ProduceTeam::jobIn(item.type()));
  else if (state == BuildingState::UNDER_BUILT || state == BuildingState::TRANSFORM)
    BuildingTeam::quickBuild(item.type());
  else
    return false;
  return true;
}

}  // namespace

void BuildingMenu::entry(const BuildingItem& item, const Json& argument) {
  const int type = item.type();
  const char* const dialog = dialogOf(type);
  if (type == LIBRARY)
    openDialog(dialog, TECH_TYPE::NORMAL_TECH);
  else if (isBarracks(type))
    openDialog(dialog, item.info());
  else if (type == BLACKSMITH && argument)
    openDialog(dialog, argument);
  else
    openDialog(dialog);
}

BuildingMenu::BuildingMenu(Widget buttons) : ui(std::move(buttons)) {
  for (const char* const name : kButtons) button(name).onTap([this, name] { press(name); });
  ui.node()->every(0, [this] { follow(); });
}

void BuildingMenu::open(const BuildingItem& item, bool highlightUp) {
  const int type = item.type();
  const BuildingState state = item.state();
  if (state == BuildingState::UNLOCK) return openDialog(type == BARRACKS_MILITIA ? "BuildingSelect" : "ModUpgrade", item.info());
  if (state == BuildingState::UNDER_DELETE || state == BuildingState::TRANSFORM) return openSpeedUp(item.info(), WAY_TYPE::BUILDING_DESTROY_SPEEDUP);
  if (state == BuildingState::UNDER_BUILT) return servesOn(type) ? show(item) : openSpeedUp(item.info(), WAY_TYPE::BUILDING_UPDATE_SPEEDUP);
  const bool hasMenu = item.hasLevels() && !ResourceField::isFullGrown(item.level(), type);
  if (hasMenu)
    show(item, highlightUp);
  else
    entry(item);
}

void BuildingMenu::show(const BuildingItem& item, bool highlightUp) {
  close();
  shownFor = &item;
  shownState = item.state();
  ui.place(item.item().place()).show();
  for (const char* const name : kButtons) button(name).hide();
  for (const auto& [name, place] : choose(item)) button(name).place(place).show();
  button("in")["sign"].picture(isBarracks(item.type()) ? "look/sign-troops.png" : "look/sign-door.png");
  button("in")["lbl_name"].text(tr(isBarracks(item.type()) ? "募兵" : "进入"));
  if (button("speedup").shown()) {
    const bool makes = item.state() == BuildingState::PRODUCING;
    button("speedup")["lbl_gold"].text(
        std::to_string(makes ? ProduceTeam::getquickProduceGold(ProduceTeam::jobIn(item.type())) : BuildingTeam::getQuickBuildGold(item.type())));
  }
  if (const std::string_view name = wanted(item, highlightUp); !name.empty()) glow(name);
}

void BuildingMenu::follow() {
  if (ui.shown() && shownFor->state() != shownState) {
    if (shownFor->isReady())
      close();
    else
      show(*shownFor);
  }
}

void BuildingMenu::glow(std::string_view name) {
  if (ui.shown() && button(name).shown()) highlight(button(name), ButtonEffect::CIRCLE);
}

void BuildingMenu::close() {
  if (!ui.shown()) return;
  ui.hide();
  for (const char* const name : kButtons) highlight(button(name), ButtonEffect::CIRCLE, false);
}

void BuildingMenu::press(std::string_view name, const Json& argument) {
  if (!ui.shown() || !button(name).shown()) return;
  const BuildingItem& item = *shownFor;
  if (name == "in" && item.isReady()) return;              // it has to be collected first
  if (name == "in") entry(item, argument);
  if (name == "up") openDialog("ModUpgrade", item.info());
  if (name == "speedup2") openSpeedUp(item.info(), WAY_TYPE::BUILDING_UPDATE_SPEEDUP);
  if (name == "remove") openDialog("BuildingTransform", item.info());
  if (name == "speedup" && !finishNow(item)) return MessageManager::show(tr("状态错误，无法加速！"));         // it has ended since
  close();
}
