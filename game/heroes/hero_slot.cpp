// One place of a hero's gear: what he wears there, and what the bag has for it.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/items/gear_types.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/share.h"
#include "game/ui/colors.h"
#include "game/ui/effects.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr std::array kGoodFor{"装备武器可以大幅增加武将攻击", "装备战马可以大幅增加武将攻击", "装备盔甲可以大幅增加武将防御",
                              "装备头盔可以大幅增加武将防御", "装备将印可以大幅增加武将兵力", "装备兵符可以大幅增加武将兵力",
                              "装备宝物可以大幅增加武将属性", "装备宝物可以大幅增加武将属性"};

class HeroSlot : public Dialog {
 public:
  HeroSlot() {
    ui["btn_off"].onTap([this] { takeOff(shown, worn, hero, leave()); });
    ui["btn_share"].onTap([this] { shareItem(shown, "shareSeasonTalisman", worn.uid()); });
    ui["btn_forge"].onTap([this] {
      if (goTo(BuildingType::BLACKSMITH, "未建造铁匠铺")) openDialog("EquipComb", Json(), Json(), slot);
    });
    ui["btn_wash"].onTap([this] {
      if (goTo(BuildingType::WASH, "未建造洗炼铺"))
        openDialog("ModWash", hero, worn.uid(), ofTreasures() ? EQUIPTYPE::SEASONTREASURE : EQUIPTYPE::EQUIP);
    });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // between its number and his record lies what is worn there
    slot = std::clamp(given.el(1).as<int>(), 1, static_cast<int>(kGoodFor.size()));
    hero = Hero{given.el(3)}.id();
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }

  void refresh() override {
    worn = wornBy(hero, slot);
    ui["lbl_title"].text(tr(ofTreasures() ? "更换宝物" : "更换装备"));
    drawWorn();
    ui["btn_off"].show(static_cast<bool>(worn));
    ui["btn_wash"].show(static_cast<bool>(worn)).text(tr(ofTreasures() ? "精炼" : "洗炼"));
    ui["btn_wash"].grey(worn.quality() <= 1 || !Uinfo::hasBuilding(BuildingType::WASH));
    ui["btn_forge"].show(!ofTreasures()).grey(!Uinfo::hasBuilding(BuildingType::BLACKSMITH));
    ui["btn_share"].show(worn && ofTreasures());
    const Json pieces = candidates();
    fillList(ui["list"], "hero_equip_item", pieces, [this](const Widget& cell, const Json& row, int place) { drawCandidate(cell, {row}, place); });
  }

  void drawWorn() const {
    const Widget cell = ui["thing"]["cell"];
    if (worn)
      drawGear(cell, worn);
    else
      drawEmptySlot(cell, slot);
    shine(ui["thing"], worn.quality());
    ui["pnl_worn"].show(static_cast<bool>(worn));
    ui["lbl_empty"].show(!worn).text(tr(kGoodFor[static_cast<size_t>(slot - 1)]));
    ui["lbl_name"].text(worn ? worn.name() : "").color(DarkWindowTxtColorByQua[worn.quality()]);
    drawProps(ui["pnl_worn"], worn, HeroOperate::getHeroByHid(hero).troop());
    drawSkills(ui["pnl_skill"], worn);
  }

  Json candidates() const {                                // the best first
    Json pieces = Json::array();
    for (const Json& row : Uinfo::getInfoFromLocal(ofTreasures() ? InfoType::SEASONTREASURE : InfoType::BAG))
      if (ofTreasures() || Gear{row}.slot() == slot) pieces.add(row);
    rows::sort(pieces, {{Gear::kQuality, Down}, {"e_star", Down}});
    return pieces;
  }

  void drawCandidate(const Widget& cell, const Gear& gear, int place) {
    drawGear(cell["cell"], gear);
    cell["lbl_name"].text(gear.name()).color(LightWindowTxtColorByQua[gear.quality()]);
    drawProps(cell, gear, HeroOperate::getHeroByHid(hero).troop());
    drawSkills(cell["pnl_skill"], gear);
    highlight(cell["btn_wear"], ButtonEffect::RECT, !worn && place == 1);
    cell["btn_wear"].onTap([this, piece = gear]() mutable {
      piece.row.set(Gear::kSlot, slot);                    // treasures fit both of their places
      wear(shown, piece, hero, leave());
    });
  }

  std::function<void(bool ok)> leave() {
    return [this](bool ok) {
      if (ok) close();
    };
  }

  static bool goTo(int building, const char* missing) {
    if (!Uinfo::hasBuilding(building)) {
      tell(Tell::Window, runs(missing));
      return false;
    }
    DialogManager.closeAllDialog();
    return true;
  }
  bool ofTreasures() const { return slot >= Gear::kFirstTreasure; }

  int hero = 0, slot = 1;
  Gear worn;
};
const DialogEntry<HeroSlot> entry{"hero_equip_mng", {.layout = "hero_equip_mng", .sample = {1, Json(), Json::map({{"h_id", 2000304}})}}};

}  // namespace
