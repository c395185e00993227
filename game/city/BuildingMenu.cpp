#include "game/city/BuildingMenu.h"

#include <stdexcept>

#include "game/city/BuildingTeam.h"
#include "game/city/ProduceTeam.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/player/gate.h"
#include "game/player/vip.h"
#include "game/ui/MessageManager.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"

namespace {

using namespace BuildingType;
constexpr const char* kButtons[] = {"btn_in", "btn_up", "btn_speedup", "btn_speedup2"};
constexpr Point kLeft{-110, -35}, kRight{110, -35}, kBelow{0, -85};

bool isBarracks(int type) { return type == BARRACKS_FOOT || type == BARRACKS_ARCHER || type == BARRACKS_CAVALRY || type == BARRACKS_MILITIA; }

struct Choice {
  const char* button;
  Point place;
};
std::vector<Choice> choose(const BuildingItem& item) {
  const int type = item.type();
  const bool researches = type == LIBRARY && UinfoInterface::isVipFuncOpen(VIPFUNC::TECH_RESEARCH);
  switch (item.state()) {
    case BuildingState::UNDER_BUILT:
      if (type == PALACE || type == WALL || type == WAREHOUSE || researches) return {{"btn_in", kRight}, {"btn_speedup2", kLeft}};
      return {{"btn_speedup", kLeft}, {"btn_speedup2", kRight}};
    case BuildingState::PRODUCING:
      if (isBarracks(type)) return {{"btn_in", kRight}, {"btn_speedup2", kLeft}};
      if (type == METERIALS_WORKSHOP || researches) return {{"btn_up", kLeft}, {"btn_in", kRight}};
      return {{"btn_in", kRight}, {"btn_speedup", kLeft}};
    default:
      if (ConfigData::getBuildingInfo(type, item.level() + 1)) return {{"btn_up", kLeft}, {"btn_in", kRight}};
      return {{"btn_in", kBelow}};
  }
}

std::string produceType(const BuildingItem& item) { return buildingTypeToProduceType(item.type(), ProduceTeam::listData()); }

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

}  // namespace

void BuildingMenu::entry(const BuildingItem& item) { openDialog(dialogOf(item.type()), item.info()); }

BuildingMenu::BuildingMenu(Widget buttons) : ui(std::move(buttons)) {
  const auto opens = [this](const char* button, auto act) {
    ui[button].onTap([this, act] {
      act(*shownFor);
      close();
    });
  };
  opens("btn_in", [](const BuildingItem& item) {
    if (!item.isReady()) entry(item);
  });
  opens("btn_up", [](const BuildingItem& item) { openDialog("ModUpgrade", item.info()); });
  opens("btn_speedup2", [](const BuildingItem& item) { openDialog("bd_speed_up", item.info()); });
  ui["btn_speedup"].onTap([this] { clickSpeedup(); });
}

void BuildingMenu::show(const BuildingItem& item, bool highlightUp) {
  close();
  shownFor = &item;
  ui.place(item.item().place()).show();
  for (const char* button : kButtons) ui[button].hide();
  for (const auto& [button, place] : choose(item)) ui[button].place(place).show();
  ui["btn_in"].text(isBarracks(item.type()) ? "兵" : "入");
  ui["btn_in"]["lbl_name"].text(tr(isBarracks(item.type()) ? "募兵" : "进入"));
  const int64_t gold =
      item.state() == BuildingState::PRODUCING ? ProduceTeam::getquickProduceGold(produceType(item)) : BuildingTeam::getQuickBuildGold(item.type());
  if (ui["btn_speedup"].shown()) ui["btn_speedup"]["lbl_gold"].text(std::to_string(gold));
  if (ui["btn_up"].shown() && (highlightUp || isWanted(item.type()))) highlight(ui["btn_up"], ButtonEffect::CIRCLE);
}

void BuildingMenu::close() {
  if (!ui.shown()) return;
  ui.hide();
  highlight(ui["btn_up"], ButtonEffect::CIRCLE, false);
}

void BuildingMenu::clickSpeedup() {
  const BuildingState state = shownFor->state();
  if (state == BuildingState::PRODUCING)
    ProduceTeam::quickProduce(produceType(*shownFor));
  else if (state == BuildingState::UNDER_BUILT || state == BuildingState::TRANSFORM)
    BuildingTeam::quickBuild(shownFor->type());
  else
    return MessageManager::show(tr("状态错误，无法加速！"));   // it has ended since
  close();
}
