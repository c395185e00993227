// What a field shall yield, and whom the militia camp shall train: the player chooses when it is built, and again when he has it changed.
#include <span>

#include "game/config/building_look.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/texts.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/player/soldier_operate.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Kind {
  const char *name, *text;
  int building;                                            // whose picture it has
  const char* seal = "";
};
constexpr Kind kFields[] = {{"农田", "增加粮草基础产量", BuildingType::FIELD_FOOD},
                            {"木场", "增加木材基础产量", BuildingType::FIELD_WOOD},
                            {"民居", "增加银币基础产量", BuildingType::FIELD_COIN},
                            {"镔铁矿场", "增加镔铁基础产量", BuildingType::FIELD_METAL}},
               kCamps[] = {{"步兵", "训练步兵，克制弓兵!", BuildingType::BARRACKS_FOOT, "look/seal-foot.png"},
                           {"弓兵", "训练弓兵，克制骑兵!", BuildingType::BARRACKS_ARCHER, "look/seal-archers.png"},
                           {"骑兵", "训练骑兵，克制步兵!", BuildingType::BARRACKS_CAVALRY, "look/seal-riders.png"}};

Json turned(Json field, int kind) {
  field.set("building_switch", kind);
  return field;
}
void buildField(const Json& field, int kind) { openDialog("ModUpgrade", turned(field, kind)); }
void changeField(const Json& field, int kind) { openDialog("ModTransform", turned(field, kind), kind); }
void buildCamp(const Json& camp, int barracks) {
  SoldierOperate::setMilitiaType(SoldierOperate::getSoldierTypeByBuildingType(barracks));        // the order to build takes it from there
  SoldierOperate::cleanCampCapLv(BuildingType::BARRACKS_MILITIA);
  openDialog("ModUpgrade", camp);
}
void changeCamp(const Json& camp, int barracks) { openDialog("ModTransform", camp, barracks); }

struct Choice {
  const char* title;
  std::span<const Kind> kinds;
  void (*choose)(const Json& plot, int kind);
  const char* pattern = nullptr;                           // of the names
  SoundType sound = SoundType::CLICK;
};
constexpr Choice kBuildField{"资源建设", kFields, buildField}, kChangeField{"资源改建", kFields, changeField},
    kBuildCamp{"民兵营建设", kCamps, buildCamp, "{1}民兵营", SoundType::BUILDING_START}, kChangeCamp{"民兵营改建", kCamps, changeCamp, "{1}民兵营"};

class KindChoice : public Dialog {
 public:
  explicit KindChoice(const Choice& choice) {
    ui["lbl_title"].text(tr(choice.title));
    ui["btn_close"].onTap([this] { close(); });
    fillList(ui["srw_list"], "BuildingTransform_item", choice.kinds, [this, &choice](const Widget& row, const Kind& kind) {
      row["lbl_name"].text(choice.pattern ? tr(choice.pattern, {tr(kind.name)}) : tr(kind.name));
      row["lbl_desc"].text(tr(kind.text));
      row["img_building"].picture(BuildingLook::of(kind.building).picture());
      row["seal"].picture(kind.seal).show(*kind.seal);
      row["btn_upgrade"].onTap(
          [this, &choice, &kind] {
            choice.choose(plot, kind.building);
            close();
          },
          choice.sound);
    });
  }

 private:
  void open(const Args& given) override { plot = given.el(1); }
  Json plot{};
};
const DialogEntry<KindChoice> buildingField{"ResourceSwitch", {.layout = "BuildingTransform"}, kBuildField},
    changingField{"ResourceTransform", {.layout = "BuildingTransform"}, kChangeField},
    buildingCamp{"BuildingSelect", {.layout = "BuildingTransform"}, kBuildCamp},
    changingCamp{"BuildingTransform", {.layout = "BuildingTransform"}, kChangeCamp};

}  // namespace
